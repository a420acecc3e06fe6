import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { Refusal } from '@/core/api/failures'
import { isSameText } from '@/core/api/look-up'
import { newest, parseList, parseRecord } from '@/core/api/records'
import { session } from '@/core/session/session'
import { toast } from '@/platform/dialogs'
import type { Comment } from '@/ui/posts/comments'
import { useCreation } from '@/ui/actions/creation'
import { oneAtATime } from '@/ui/actions/guards'
import { withRows } from '@/ui/lists/paged-list'

/** A comment on a route, or an answer to one. */
interface CommentRecord {
  id: number
  head_portrait: string
  nickname: string
  createtime: string
  updatetime?: string
  remark: string
  fabulous: number
  isfabulous: boolean | number
  /** Above 2 if this answer replies to another answer, not to the comment itself. */
  level?: number
  ReplyToUserNickname?: string
  commentid_num?: number
  /** The first answers to the comment. */
  comment?: CommentRecord[]
}

export interface RouteComment extends Comment {
  updated: string
  answers: Comment[]
  /** Number of all answers. */
  count: number
}

const readAnswer = (record: CommentRecord): Comment => ({
  id: record.id,
  name: record.nickname,
  avatar: record.head_portrait,
  content: record.remark,
  time: record.createtime,
  likes: Number(record.fabulous ?? 0),
  isLiked: !!Number(record.isfabulous),
  to: Number(record.level) > 2 ? record.ReplyToUserNickname : undefined,
})

const readComment = (record: CommentRecord): RouteComment => ({
  ...readAnswer(record),
  updated: record.updatetime ?? record.createtime,
  answers: parseList(record.comment).slice(0, 2).map(readAnswer),
  count: Number(record.commentid_num ?? 0),
})

export const fetchComments = async (slid: string | number, page = 1, limit = 10) =>
  withRows(await v1.GetDiscuss<Paged<CommentRecord>>({ page, limit, hit: 1, slid }), readComment)

export async function fetchAnswers(commentid: string | number, page: number) {
  const blank = { data: [] as CommentRecord[], total: 0, last_page: 1 }
  const { data, ...rest } = parseRecord(await v1.GetReplylist({ page, limit: 10, commentid }), blank)
  return { ...rest, data: data.map(readAnswer) }
}

/** The data with which a comment's own page is opened, so that this page can show the comment at once. */
export const commentSummary = (
  { avatar, name, isLiked, updated, likes, content }: RouteComment,
  slid: string | number,
) => ({
  head_portrait: avatar,
  nickname: name,
  isfabulous: isLiked,
  updatetime: updated,
  fabulous: likes,
  remark: content,
  slid,
})

interface CommentTarget {
  slid: string | number
  /** Id of the comment that is answered. Undefined for comments on the route itself. */
  commentid?: string | number
  load(page: number): Promise<{ data: Comment[]; last_page?: number }>
  /** Called after a comment was added. */
  added(): unknown
}

/** Returns a function that posts a comment on a route, or an answer. `pid`: id of the answer that is replied to. */
export function useSendComment({ slid, commentid = 0, load, added }: CommentTarget) {
  const isMine = (remark: string) => (comment: Comment) =>
    isSameText(comment.content, remark) && comment.name === session.vuex_user.nickname
  const create = useCreation((remark: string, pid: number) => ({
    where: '路线讨论区',
    name: 'talking',
    many: true,
    by: [remark],
    async create() {
      const reply = await v1.DiscussAdd.reply({ commentid, slid, remark, pid })
      if (Number(reply.data) !== 1) throw new Refusal(reply.msg || '没有发布成功，请稍后再试')
      return reply
    },
    async find(remark) {
      const first = await load(1)
      const last = Number(first.last_page) > 1 ? await load(Number(first.last_page)) : first
      return newest([...first.data, ...last.data], isMine(remark))
    },
  }))
  return oneAtATime(async (remark: string, pid?: number) => {
    if (!(await create(remark, pid ?? 0))) return false
    toast('发布成功', { icon: 'success' })
    await added()
    return true
  })
}

const likesUnderWay = new Set<number>()

/** Gives a like or takes it back: only the server's reply tells which. */
export async function toggleLike(comment: Comment) {
  const { id } = comment
  if (likesUnderWay.has(id)) return
  likesUnderWay.add(id)
  try {
    comment.isLiked = Number(await v1.GetBtnfabulous({ id })) === 2
    comment.likes += comment.isLiked ? 1 : -1
  } finally {
    likesUnderWay.delete(id)
  }
}
