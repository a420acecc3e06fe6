import { ref } from 'vue'
import { addon } from '@/core/api/addon'
import { formatDate } from '@/core/values/dates'
import { UNKNOWN } from '@/core/values/decimal'
import { isSameText } from '@/core/api/look-up'
import { session } from '@/core/session/session'
import { newest, parseRecord } from '@/core/api/records'
import { toast } from '@/platform/dialogs'
import { useComments, type Comment, type Thread } from '@/ui/posts/comments'

interface CommentRecord {
  id: number
  user_id: number
  user: { avatar: string; nickname: string } | null
  content: string
  /** In seconds. */
  createtime: number
  likes: number
  /** Number of replies. */
  comments: number
  /** Not empty if the user likes the comment. */
  support: unknown[] | null
  pcomment?: { pid: number; user: { nickname: string } | null } | null
}

function readComment(record: CommentRecord): Comment {
  const { id, user_id, user, content, createtime, likes, support, pcomment } = record
  return {
    id,
    user: user_id,
    name: user?.nickname,
    avatar: user?.avatar,
    content,
    time: formatDate(createtime * 1000, 'yyyy-MM-dd hh:mm:ss'),
    likes: Number(likes),
    isLiked: !!support?.length,
    to: pcomment?.user?.nickname,
  }
}

function readThread(record: CommentRecord): Thread {
  const count = Number(record.comments)
  return { ...readComment(record), answers: [], count, pages: 0, hasMore: count > 0 }
}

/** The comments on a match: the latest fifty, with all replies to each. */
export function useMatchComments(match_id: string) {
  const total = ref<number | string>(UNKNOWN)
  const ask = async (pid: number, limit: number) =>
    parseRecord(await addon.getComlist({ match_id, limit, pid }), { total: 0, rows: [] as CommentRecord[] })

  const comments = useComments({
    async list() {
      const answer = await ask(0, 50)
      total.value = Number(answer.total)
      return { data: answer.rows.map(readThread), last_page: 1 }
    },
    answers: async ({ id, count = 0 }) => ({
      answers: (await ask(id, Math.max(5, count))).rows.map(readComment),
      hasMore: false,
    }),
    async send(content, target) {
      const { msg } = await addon.getCommentcreate.reply({ match_id, content, pid: target?.comment.id ?? 0 })
      if (target) toast(msg)
      return undefined
    },
    async find(content, target) {
      const threads = (await ask(target?.thread.id ?? 0, 50)).rows.map(readThread)
      const isOwn = ({ user }: Comment) => Number(user) === session.vuex_user.user_id
      return newest(threads, comment => isSameText(comment.content, content) && isOwn(comment))
    },
    like: ({ id }) =>
      addon.getCommentsupport({ match_id, comment_id: id, pid: comments.target.value?.comment.id ?? 0 }),
  })
  const fold = (thread: Thread) => Object.assign(thread, { answers: [], pages: 0, hasMore: true })

  return { ...comments, total, fold }
}
