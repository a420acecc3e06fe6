import { toRef } from 'vue'
import { useDraft } from '@/platform/pages'
import { useCreation } from '@/ui/actions/creation'
import { oneAtATime } from '@/ui/actions/guards'
import { useToggle } from '@/ui/actions/toggle'
import { usePagedList, type Pager } from '@/ui/lists/paged-list'

/** A comment, or an answer to one, as it is shown; servers call its parts by many names. */
export interface Comment {
  id: number
  user?: number
  name?: string
  avatar?: string
  content: string
  time: string
  likes: number
  isLiked: boolean
  /** The name of whom it answers. */
  to?: string
}

/** A comment with the answers to it that are there so far. */
export interface Thread extends Comment {
  answers: Comment[]
  /** How many there are, where that is known. */
  count?: number
  /** How many pages of answers are there. */
  pages: number
  hasMore: boolean
}

/** What the servers need to know of a comment that is answered. */
interface Answered {
  thread: Pick<Thread, 'id'>
  comment: Pick<Comment, 'id'>
}

/** How the servers are asked about the comments on one thing. */
interface Calls {
  /** Its rows are put into these words by `withRows`. */
  list(page: number): Promise<{ data: Thread[]; last_page?: number }>
  answers?(thread: Thread, page: number): Promise<{ answers: Comment[]; hasMore: boolean }>
  /** Answers what was added; where the servers don't send it, the list is asked anew. */
  send(content: string, target?: Answered): Promise<Thread | undefined>
  /** Looks for what was sent when no reply came. */
  find(content: string, target?: Answered): Promise<Thread | undefined>
  /** One more is there. */
  added?(): void
  like(comment: Comment, isLiked: boolean): Promise<unknown>
}

export const DELETE_QUESTION = {
  content: '删除后，大家对它的回复也会消失。确定删除这条评论？',
  confirmText: '删除',
  danger: true,
}

/**
 * What the next comment answers; without it, the thing itself. A reload brings it back as it does the words, which would
 * go to everybody otherwise.
 */
export const useAnswered = <Known extends object>() =>
  toRef(useDraft({ comment: undefined as Known | undefined }, 'answered'), 'comment')

/** The comments on something, and what people do with them. */
export function useComments(calls: Calls) {
  const threads: Pager<Thread> = usePagedList(async page => {
    const answer = await calls.list(page)
    return { ...answer, data: await Promise.all(answer.data.map(withUnfolded)) }
  })
  const threadOf = ({ id }: Pick<Thread, 'id'>) => threads.rows.find(thread => thread.id === id)

  /** What somebody has unfolded stays so when the list is asked for anew; some answers may have gone, others come. */
  async function withUnfolded(thread: Thread): Promise<Thread> {
    const fresh = { ...thread, answers: [...thread.answers] }
    const isUnfolded = () => fresh.pages >= (threadOf(thread)?.pages ?? 0)
    try {
      while (fresh.hasMore && !isUnfolded()) await addAnswers(fresh)
      return fresh
    } catch {
      const { answers, pages, hasMore } = threadOf(thread) ?? thread
      return { ...thread, answers, pages, hasMore }
    }
  }

  async function addAnswers(thread: Thread) {
    const page = thread.pages + 1
    const { answers, hasMore } = (await calls.answers?.(thread, page)) ?? { answers: [], hasMore: false }
    // One's own answer stands there already.
    const known = new Set(thread.answers.map(({ id }) => id))
    thread.answers.push(...answers.filter(({ id }) => !known.has(id)))
    Object.assign(thread, { pages: page, hasMore })
  }

  const target = useAnswered<Answered & { name?: string }>()
  const answer = ({ id: thread }: Thread, { id, name }: Comment) =>
    (target.value = { thread: { id: thread }, comment: { id }, name })

  const create = useCreation((content: string, target?: Answered) => ({
    where: '评论',
    name: 'commenting',
    many: true,
    by: [content, target],
    create: async () => ({ comment: await calls.send(content, target) }),
    async find(content, target) {
      const comment = await calls.find(content, target)
      return comment && { comment }
    },
  }))

  const send = oneAtATime(async (content: string) => {
    const { thread, comment: answered } = target.value ?? {}
    const added = await create(content, thread && answered && { thread, comment: answered })
    if (!added) return false
    calls.added?.()
    const { comment } = added
    // The list may have been asked for anew meanwhile.
    const siblings: Comment[] = thread ? (threadOf(thread)?.answers ?? []) : threads.rows
    if (!comment) await threads.refresh()
    else if (siblings.some(({ id }) => id === comment.id)) return true
    else if (thread) siblings.push(comment)
    else threads.rows.unshift(comment)
    return true
  })

  const loadAnswers = oneAtATime(addAnswers)

  const toggleLike = useToggle<Comment>({
    // An answer may have the same number as a comment.
    now(comment) {
      const shown = 'answers' in comment ? threads.rows : threads.rows.flatMap(({ answers }) => answers)
      return shown.find(({ id }) => id === comment.id)
    },
    isOn: ({ isLiked }) => isLiked,
    show: (comment, isLiked) => Object.assign(comment, { isLiked, likes: comment.likes + (isLiked ? 1 : -1) }),
    send: calls.like,
  })

  return { threads, target, answer, send, loadAnswers, toggleLike }
}
