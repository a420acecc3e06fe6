import { endpoints, listOf, paged, photoUrl, refuse, say, type Fields } from '../../api'
import { answerJoinRequest } from '../../data/people/communities'
import { dateText } from '../../data/dates'
import { markFollowersSeen, newFollowersOf } from '../../data/people/follows'
import { chatBetween, chatsOf, markChatRead, sendMessage } from '../../data/people/messages'
import {
  interactionsOf,
  noticesOf,
  markRead,
  unreadCount,
  type Interaction,
  type Notice,
} from '../../data/people/notices'
import { personOf } from '../../data/people/people'
import { posts } from '../../data/people/posts'

const faceOf = (id?: number) => {
  const { nickname, avatar } = personOf(id) ?? { nickname: '已注销', avatar: '' }
  return { nickname, avatar }
}
const CITY_DESK = { nickname: '系统通知', avatar: photoUrl('tile-bell-ringing-sun') }

const named = <Thing extends { id: number }>(things: Thing[], { ids }: Fields) => {
  const wanted = listOf(ids).map(Number)
  return things.filter(({ id }) => wanted.includes(id))
}

const noticeRow = ({ id, title, content, time, from, isRead, request }: Notice) => ({
  id,
  type: request ? 2 : 1,
  title,
  content,
  createtime_text: dateText(time),
  user2: from ? faceOf(from) : CITY_DESK,
  is_read: Number(isRead),
  is_trial: Number(!!request && request.state !== 'open'),
  sportsgroup_id: request?.community,
})

function interactionRow({ id, kind, from, post: postId, comment: commentId, time, isRead }: Interaction) {
  const post = posts.find(({ id }) => id === postId)
  const comments = post?.comments ?? []
  const comment = comments.find(({ id }) => id === commentId)
  const ofLike = { status: 2, type: commentId ? 1 : 2, comment: '', Comment_content: '', isOperate: '' }
  const ofComment = {
    status: 1,
    type: kind === 'answer' ? 2 : 1,
    comment: comment?.text,
    Comment_content: comments.find(({ id }) => id === comment?.answered)?.text ?? '',
    isOperate: comment ? '' : '该评论已被删除',
  }
  return {
    id,
    ...(kind === 'like' ? ofLike : ofComment),
    send: faceOf(from),
    createtime_text: dateText(time),
    image: post?.images[0] ?? '',
    // 1 means unread.
    is_read_data: Number(!isRead),
    pid: commentId,
    dynamic_id: postId,
    flag: comment?.thread ?? commentId,
    commentator_id: from,
  }
}

export default endpoints({
  'GET /api/v1/Notification/focus': ({ user }) => newFollowersOf(user.id).length,
  'GET /api/v1/Notification/focusRead': ({ user }) => markFollowersSeen(user.id),
  'GET /api/v1/Notification/systemTotal': ({ user }) => unreadCount(noticesOf(user.id)),
  'GET /api/v1/Notification/systemList': ({ user, fields }) => paged(noticesOf(user.id).map(noticeRow), fields),
  'POST /api/v1/Notification/systemOperationRead': ({ user, fields }) => markRead(named(noticesOf(user.id), fields)),
  'GET /api/v1/find/sports_group/examine': ({ user, fields }) => {
    answerJoinRequest(user.id, Number(fields.system_id), fields.status === '1')
    return say('操作成功')
  },

  'GET /api/v1/Notification/dynamicTotal': ({ user }) => unreadCount(interactionsOf(user.id)),
  'GET /api/v1/Notification/dynamic': ({ user, fields }) => {
    const rows = interactionsOf(user.id).map(interactionRow)
    return paged(fields.status === '0' ? rows : rows.filter(({ status }) => String(status) === fields.status), fields)
  },
  'POST /api/v1/Notification/dynamicRead': ({ user, fields }) => markRead(named(interactionsOf(user.id), fields)),

  'GET /api/v1/Information/messageList': ({ user, fields }) =>
    paged(
      chatsOf(user.id).map(({ other, last, unread }) => ({
        ...faceOf(other),
        user_id: other,
        receiver_id: last.to,
        time: dateText(last.time),
        information: unread,
      })),
      fields,
    ),
  'GET /api/v1/Information/list': ({ user, fields }) =>
    paged(
      chatBetween(user.id, Number(fields.user_id)).map(({ id, from, to, text }) => ({
        id,
        content: text,
        avatar: faceOf(from).avatar,
        user_id: from,
        receiver_id: to,
      })),
      fields,
    ),
  'GET /api/v1/Information/isRead': ({ user, fields }) => markChatRead(user.id, Number(fields.user_id)),
  'POST /api/v1/Information/send': ({ user, fields }) => {
    const other = personOf(fields.receiver_id) ?? refuse('用户不存在')
    if (!fields.content) refuse('请输入有效的内容')
    return say('发送成功', { id: sendMessage(user.id, other.id, fields.content).id })
  },
  'POST /api/v1/Information/backfeed': ({ fields }) =>
    say(personOf(fields.bereport_userid) ? '举报成功，我们会尽快处理' : refuse('用户不存在')),
})
