import { toRef } from 'vue'
import { useDraft } from '@/platform/pages'
import { useCreation } from '@/ui/actions/creation'
import { oneAtATime } from '@/ui/actions/guards'
import { useToggle } from '@/ui/actions/toggle'
import { usePagedList, type Pager } from '@/ui/lists/paged-list'

/** A comment, or an answer to one, in the app's own format: the endpoints name its fields differently. */
export interface Comment {
  id: number
  user?: number
  name?: string
  avatar?: string
  content: string
  time: string
  likes: number
  isLiked: boolean
  /** Name of the person to whom this comment replies. */
  to?: string
}

/** A comment with those of its answers that are already loaded. */
export interface Thread extends Comment {
  answers: Comment[]
  /** Number of all answers; undefined if the servers don't say it. */
  count?: number
  /** Number of pages of answers that are already loaded. */
  pages: number
  hasMore: boolean
}

/** For an answer: the comment to which it replies, and the thread of that comment. */
interface Answered {
  thread: Pick<Thread, 'id'>
  comment: Pick<Comment, 'id'>
}

/** The requests for the comments on one thing, such as a post. */
interface Calls {
  /** Loads a page of comments. Use `withRows` to convert the rows of the reply. */
  list(page: number): Promise<{ data: Thread[]; last_page?: number }>
  answers?(thread: Thread, page: number): Promise<{ answers: Comment[]; hasMore: boolean }>
  /** Returns the new comment. If the servers don't send it, returns undefined: then the list is refreshed. */
  send(content: string, target?: Answered): Promise<Thread | undefined>
  /** After a lost reply, looks whether the comment has arrived. */
  find(content: string, target?: Answered): Promise<Thread | undefined>
  /** Called when a comment was added. */
  added?(): void
  like(comment: Comment, isLiked: boolean): Promise<unknown>
}

export const DELETE_QUESTION = {
  content: '删除后，大家对它的回复也会消失。确定删除这条评论？',
  confirmText: '删除',
  danger: true,
}

/**
 * The comment that the user is answering; undefined if they write a new one. It survives a reload, as the typed text
 * does: otherwise the answer would become a new comment.
 */
export const useAnsweredComment = <Known extends object>() =>
  toRef(useDraft({ comment: undefined as Known | undefined }, 'answered'), 'comment')

/** Loads the comments on something, and lets the user write, answer and like them. */
export function useComments(calls: Calls) {
  const threads: Pager<Thread> = usePagedList(async page => {
    const answer = await calls.list(page)
    return { ...answer, data: await Promise.all(answer.data.map(withUnfolded)) }
  })
  const threadOf = ({ id }: Pick<Thread, 'id'>) => threads.rows.find(thread => thread.id === id)

  /**
   * After a refresh, loads as many pages of answers as the user has opened before. If that fails, the old answers stay.
   */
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
    // Leave out answers that are already in the list, such as the user's own new one.
    const known = new Set(thread.answers.map(({ id }) => id))
    thread.answers.push(...answers.filter(({ id }) => !known.has(id)))
    Object.assign(thread, { pages: page, hasMore })
  }

  const target = useAnsweredComment<Answered & { name?: string }>()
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
    // A refresh that is under way may not contain the comment yet, and would remove it from the list.
    if (threads.busy) void threads.renew()
    // If the list was refreshed meanwhile, it may already contain the comment: then don't add it again.
    const siblings: Comment[] = thread ? (threadOf(thread)?.answers ?? []) : threads.rows
    if (!comment) await threads.refresh()
    else if (siblings.some(({ id }) => id === comment.id)) return true
    else if (thread) siblings.push(comment)
    else threads.rows.unshift(comment)
    return true
  })

  const loadAnswers = oneAtATime(addAnswers)

  const toggleLike = useToggle<Comment>({
    // Finds the current record of a comment. A comment and an answer may have the same id, so only one kind is
    // searched.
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
