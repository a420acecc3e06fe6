import { shallowRef } from 'vue'
import { addon } from '@/core/api/addon'
import type { Paged } from '@/core/api/client'
import { Refusal } from '@/core/failures'
import { take } from '@/core/records'
import { toast } from '@/platform/dialogs'
import { once, useToggle } from '@/ui/guards'
import { usePagedList } from '@/ui/paged-list'

export interface Comment {
  id: number
  userinfo?: { nickname: string; avatar: string }
  content: string
  /** In seconds. */
  createtime: number
  /** 1 the user likes it. */
  dz: number
  likes: number
  /** Whom it answers. */
  replyInfo?: { nickname: string }
}

/** A comment on the post, with the answers to it that are there so far. */
export interface Thread extends Comment {
  arr: Comment[]
  /** 5: there are no more. */
  children: number
  /** The last page of answers that is there. */
  pages: number
  /** The last page after which another follows. */
  page_number: number
}

export const hasMore = ({ children, pages, page_number }: Thread) => children !== 5 && !(pages > page_number)

/** "2021-9-5 8:3:7" */
export function timeText(seconds: number) {
  const time = new Date(seconds * 1000)
  const day = [time.getFullYear(), time.getMonth() + 1, time.getDate()]
  return `${day.join('-')} ${[time.getHours(), time.getMinutes(), time.getSeconds()].join(':')}`
}

/** The comments on a post, and what people do with them. `changed` hears how many came or went. */
export function useComments(dynamic_id: string | undefined, changed: (count: number) => void) {
  const threads = usePagedList(page => addon.communityReview<Paged<Thread>>({ dynamic_id, page }))
  /** What the next comment answers; without it, the post. */
  const target = shallowRef<{ thread: Thread; comment: Comment }>()

  const send = once(async (content: string) => {
    const { thread, comment } = target.value ?? {}
    const fields = { pid: comment?.id ?? 0, content, community_id: dynamic_id, flag: thread?.id ?? 0 }
    const { comment: added } = await addon.communityComment<{ comment: Thread }>(fields)
    if (thread) thread.arr.push(added)
    else threads.rows.unshift({ ...added, arr: added.arr ?? [], children: added.children ?? 5 })
    changed(1)
    return true
  })

  const loadAnswers = once(async (thread: Thread) => {
    const page = thread.pages + 1
    const answers = take(await addon.subComments<Paged<Comment>>({ dynamic_id, flag: thread.id, page }), {
      data: [] as Comment[],
      last_page: page,
    })
    // One's own answer stands there already.
    const known = new Set(thread.arr.map(({ id }) => id))
    thread.arr.push(...answers.data.filter(({ id }) => !known.has(id)))
    Object.assign(thread, { pages: page, page_number: answers.last_page - 1 })
  })

  async function remove(thread: Thread) {
    try {
      await addon.deleteComments({ post_id: thread.id })
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      return toast('只能删自己的哦', { duration: 3000 })
    }
    threads.rows = threads.rows.filter(({ id }) => id !== thread.id)
    changed(-1 - thread.arr.length)
  }

  const toggleLike = useToggle<Comment>({
    isOn: ({ dz }) => dz !== 0,
    show: (comment, isOn) => Object.assign(comment, { dz: Number(isOn), likes: comment.likes + (isOn ? 1 : -1) }),
    send: ({ id }, isOn) => addon.dynamicLike({ community_id: dynamic_id, post_id: id, type: isOn ? 4 : 5 }),
  })

  return { threads, target, send, loadAnswers, remove, toggleLike }
}
