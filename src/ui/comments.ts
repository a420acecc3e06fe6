import { shallowRef } from 'vue'
import { once, useToggle } from './guards'
import { usePagedList } from './paged-list'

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
  /** How many pages of answers are there. */
  pages: number
  hasMore: boolean
}

export interface Target {
  thread: Thread
  comment: Comment
}

/** How the servers are asked about the comments on one thing. */
interface Calls {
  /** Its rows are put into these words by `withRows`. */
  list(page: number): Promise<{ data: Thread[] }>
  answers?(thread: Thread, page: number): Promise<{ answers: Comment[]; hasMore: boolean }>
  /** Answers what was added; where the servers don't send it, the list is asked anew. */
  send(content: string, target?: Target): Promise<Thread | undefined>
  like(comment: Comment, isLiked: boolean): Promise<unknown>
}

/** The comments on something, and what people do with them. */
export function useComments(calls: Calls) {
  const threads = usePagedList(calls.list)
  /** What the next comment answers; without it, the thing itself. */
  const target = shallowRef<Target>()

  const send = once(async (content: string) => {
    const thread = target.value?.thread
    const added = await calls.send(content, target.value)
    if (!added) await threads.refresh()
    else if (thread) thread.answers.push(added)
    else threads.rows.unshift(added)
    return true
  })

  const loadAnswers = once(async (thread: Thread) => {
    const page = thread.pages + 1
    const { answers, hasMore } = (await calls.answers?.(thread, page)) ?? { answers: [], hasMore: false }
    // One's own answer stands there already.
    const known = new Set(thread.answers.map(({ id }) => id))
    thread.answers.push(...answers.filter(({ id }) => !known.has(id)))
    Object.assign(thread, { pages: page, hasMore })
  })

  const toggleLike = useToggle<Comment>({
    isOn: ({ isLiked }) => isLiked,
    show: (comment, isLiked) => Object.assign(comment, { isLiked, likes: comment.likes + (isLiked ? 1 : -1) }),
    send: calls.like,
  })

  return { threads, target, send, loadAnswers, toggleLike }
}
