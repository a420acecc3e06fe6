import { addon } from '@/core/api/addon'
import type { Paged } from '@/core/api/client'
import { formatDate } from '@/core/values/dates'
import { Refusal } from '@/core/api/failures'
import { isSameText } from '@/core/api/look-up'
import { newest, parseRecord } from '@/core/api/records'
import { session } from '@/core/session/session'
import { toast } from '@/platform/dialogs'
import { useComments, type Comment, type Thread } from '@/ui/posts/comments'
import { withRows } from '@/ui/lists/paged-list'

type Id = string | number | undefined

interface CommentRecord {
  id: number
  userinfo?: { nickname: string; avatar: string }
  content: string
  /** In seconds. */
  createtime: number
  /** 1 if the user likes the comment. */
  dz: number
  likes: number
  replyInfo?: { nickname: string }
  /** The first answers to the comment. */
  arr?: CommentRecord[] | null
  /** The servers send 5 if there are no more answers to load. */
  children?: number
  /** `arr` holds the answers up to this page, counted from 1. */
  pages?: number
  /** Number of pages of answers, minus 1. Once `pages` is higher than this, all answers are loaded. */
  page_number?: number
}

function readComment(record: CommentRecord): Comment {
  const { id, userinfo, content, createtime, dz, likes, replyInfo } = parseRecord(record, {
    createtime: 0,
    dz: 0,
    likes: 0,
  } as CommentRecord)
  return {
    id,
    name: userinfo?.nickname,
    avatar: userinfo?.avatar,
    content,
    time: formatDate(createtime * 1000, 'yyyy-MM-dd hh:mm'),
    likes,
    isLiked: dz === 1,
    to: replyInfo?.nickname,
  }
}

function readThread(record: CommentRecord): Thread {
  const { arr, children, pages, page_number } = parseRecord(record, {
    arr: [] as CommentRecord[],
    children: 5,
    pages: 1,
    page_number: 0,
  })
  const hasMore = children !== 5 && !(pages > page_number)
  return { ...readComment(record), answers: withRows(arr, readComment).data, pages, hasMore }
}

const fetchThreads = async (dynamic_id: Id, page: number) =>
  withRows(await addon.communityReview<Paged<CommentRecord>>({ dynamic_id, page }), readThread)
const fetchAnswers = async (dynamic_id: Id, flag: number, page: number) =>
  parseRecord(await addon.subComments({ dynamic_id, flag, page }), { data: [] as CommentRecord[], last_page: page })

/** Finds the user's latest comment with this text on a post. With `thread`, it searches the answers to that comment. */
export async function findOwnComment(dynamic_id: Id, content: string, thread?: number) {
  const isMine = (comment: Comment) =>
    isSameText(comment.content, content) && comment.name === session.vuex_user.nickname
  if (!thread) return newest((await fetchThreads(dynamic_id, 1)).data, isMine)
  const first = await fetchAnswers(dynamic_id, thread, 1)
  const { data } = first.last_page > 1 ? await fetchAnswers(dynamic_id, thread, first.last_page) : first
  return newest(withRows(data, readThread).data, isMine)
}

/** The comments on a post. `changed` gets the number of added comments, which is negative for deleted ones. */
export function usePostComments(dynamic_id: Id, changed: (count: number) => void) {
  const comments = useComments({
    list: page => fetchThreads(dynamic_id, page),
    async answers({ id }, page) {
      const { data, last_page } = await fetchAnswers(dynamic_id, id, page)
      return { answers: withRows(data, readComment).data, hasMore: page < last_page }
    },
    find: (content, target) => findOwnComment(dynamic_id, content, target?.thread.id),
    added: () => changed(1),
    async send(content, target) {
      const fields = { pid: target?.comment.id ?? 0, content, community_id: dynamic_id, flag: target?.thread.id ?? 0 }
      const added = await addon.communityComment<{ comment?: CommentRecord } | null>(fields)
      return added?.comment && readThread(added.comment)
    },
    like: ({ id }, isLiked) => addon.dynamicLike({ community_id: dynamic_id, post_id: id, type: isLiked ? 4 : 5 }),
  })
  const { threads } = comments

  async function remove(thread: Thread) {
    try {
      await addon.deleteComments({ post_id: thread.id })
    } catch (error) {
      if (error instanceof Refusal) return toast('只能删自己的哦', { duration: 3000 })
      // The server may have deleted the comment although its reply got lost. So the list is refreshed.
      void threads.refresh()
      throw error
    }
    threads.rows = threads.rows.filter(({ id }) => id !== thread.id)
    changed(-1 - thread.answers.length)
    // Refreshes the comments: all later ones have moved up by one, so the next page would skip a comment.
    void threads.renew()
  }

  return { ...comments, remove }
}
