import { ref } from 'vue'
import { addon } from '@/core/api/addon'
import { formatDate } from '@/core/dates'
import { take } from '@/core/records'
import { session } from '@/core/session'
import { toast } from '@/platform/dialogs'
import { useComments, type Comment, type Thread } from '@/ui/comments'
import { useCreation } from '@/ui/creation'

interface CommentRecord {
  id: number
  user_id: number
  user: { avatar: string; nickname: string } | null
  content: string
  /** In seconds. */
  createtime: number
  likes: number
  /** How many answer it. */
  comments: number
  /** Not empty when the user likes it. */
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

/** What people say about a match. It shows the latest fifty comments, and five answers to each. */
export function useMatchTalk(match_id: string) {
  const total = ref(0)
  const ask = async (pid: number, limit: number) =>
    take(await addon.getComlist({ match_id, limit, pid }), { total: 0, rows: [] as CommentRecord[] })

  const create = useCreation(
    {
      where: '评论',
      create: async (content: string, pid: number, _thread: number) =>
        (await addon.getCommentcreate.reply({ match_id, content, pid })).msg,
      async find(content, _pid, thread) {
        const { rows } = await ask(thread, 50)
        const isThere = rows.some(row => row.content === content && Number(row.user_id) === session.vuex_user.user_id)
        return isThere ? '' : undefined
      },
    },
    'commenting',
  )

  const talk = useComments({
    async list() {
      const answer = await ask(0, 50)
      total.value = Number(answer.total)
      const threads = answer.rows.map((record): Thread => {
        const count = Number(record.comments)
        return { ...readComment(record), answers: [], count, pages: 0, hasMore: count > 0 }
      })
      return { data: threads, last_page: 1 }
    },
    answers: async ({ id }) => ({ answers: (await ask(id, 5)).rows.map(readComment), hasMore: false }),
    async send(content, target) {
      const said = await create(content, target?.comment.id ?? 0, target?.thread.id ?? 0)
      if (target && said) toast(said)
      return undefined
    },
    like: ({ id }) => addon.getCommentsupport({ match_id, comment_id: id, pid: talk.target.value?.comment.id ?? 0 }),
  })
  const fold = (thread: Thread) => Object.assign(thread, { answers: [], pages: 0, hasMore: true })

  return { ...talk, total, fold }
}
