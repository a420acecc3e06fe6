import { shallowRef } from 'vue'
import { addon } from '@/core/api/addon'
import type { Paged } from '@/core/api/client'
import { Refusal } from '@/core/failures'
import { take } from '@/core/records'
import { session } from '@/core/session'
import { toast } from '@/platform/dialogs'
import { useCreation } from '@/ui/creation'
import { once, useToggle } from '@/ui/guards'
import { usePagedList, type Pager } from '@/ui/paged-list'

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

/** Answers that somebody has unfolded stay so when the list is asked for anew. */
function withAnswers(comment: Comment & Partial<Thread>, before?: Thread): Thread {
  const { arr, children, pages, page_number } = before && before.pages > (comment.pages ?? 1) ? before : comment
  return { ...comment, arr: arr ?? [], children: children ?? 5, pages: pages ?? 1, page_number: page_number ?? 0 }
}

/** "2021-9-5 8:3:7" */
export function timeText(seconds: number) {
  const time = new Date(seconds * 1000)
  const day = [time.getFullYear(), time.getMonth() + 1, time.getDate()]
  return `${day.join('-')} ${[time.getHours(), time.getMinutes(), time.getSeconds()].join(':')}`
}

/** The comments on a post, and what people do with them. `changed` hears how many came or went. */
export function useComments(dynamic_id: string | undefined, changed: (count: number) => void) {
  const threads: Pager<Thread> = usePagedList(commentPage)

  async function commentPage(page: number) {
    const answer = take(await addon.communityReview<Paged<Thread>>({ dynamic_id, page }), { data: [] as Thread[] })
    return { ...answer, data: answer.data.map(thread => withAnswers(thread, findThread(thread))) }
  }
  const findThread = ({ id }: Comment) => threads.rows.find(thread => thread.id === id)

  const answersTo = async (flag: number, page: number) =>
    take(await addon.subComments<Paged<Comment>>({ dynamic_id, flag, page }), {
      data: [] as Comment[],
      last_page: page,
    })
  async function lastAnswersTo(flag: number) {
    const { data, last_page } = await answersTo(flag, 1)
    return last_page > 1 ? (await answersTo(flag, last_page)).data : data
  }

  /** What the next comment answers; without it, the post. */
  const target = shallowRef<{ thread: Thread; comment: Comment }>()

  const create = useCreation(
    {
      where: '评论',
      create: async (fields: { pid: number; content: string; community_id?: string; flag: number }) =>
        (await addon.communityComment<{ comment: Thread }>(fields)).comment,
      async find({ content, flag }) {
        const latest = flag ? await lastAnswersTo(flag) : (await commentPage(1)).data
        return latest.find(
          comment => comment.content === content && comment.userinfo?.nickname === session.vuex_user.nickname,
        )
      },
    },
    'commenting',
  )

  const send = once(async (content: string) => {
    const { thread, comment } = target.value ?? {}
    const pid = comment?.id ?? 0
    const added = await create({ pid, content, community_id: dynamic_id, flag: thread?.id ?? 0 })
    if (!added) return false
    // The list may have been asked for meanwhile.
    const siblings = thread ? (findThread(thread)?.arr ?? []) : threads.rows
    if (siblings.some(({ id }) => id === added.id)) return true
    if (thread) siblings.push(added)
    else threads.rows.unshift(withAnswers(added))
    changed(1)
    return true
  })

  const loadAnswers = once(async (thread: Thread) => {
    const page = thread.pages + 1
    const { data, last_page } = await answersTo(thread.id, page)
    // One's own answer stands there already.
    const known = new Set(thread.arr.map(({ id }) => id))
    thread.arr.push(...data.filter(({ id }) => !known.has(id)))
    Object.assign(thread, { pages: page, page_number: last_page - 1 })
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
