import { endpoints, refuse, say as answer, type EndpointCall } from '../../api'
import { dateText } from '../../data/dates'
import { eventOf } from '../../data/events/events'
import { personOf, realNameOf } from '../../data/people/people'
import { messagesAt, markAllRead, addMessage, unreadCountAt } from '../../data/raceday/chat'
import { runnersOf } from '../../data/raceday/runners'
import { staffAt } from '../../data/raceday/staff'

/** Returns the race. Refuses users who neither work there nor run. */
function eventIn({ user, fields }: Pick<EndpointCall, 'user' | 'fields'>) {
  const event = eventOf(Number(fields.match_id))
  const isThere =
    staffAt(event).some(({ person }) => person === user.id) ||
    runnersOf(user.id).some(({ entry }) => entry.event === event)
  return isThere ? event : refuse('只有本场工作人员和选手可以聊天')
}

/** The chat of a race, for staff and runners. */
export default endpoints({
  'GET /webim/message/getNum': ({ user, fields: { match_id } }) => unreadCountAt(user.id, eventOf(Number(match_id))),
  'GET /webim/message/list': ({ user, fields }) => {
    const event = eventIn({ user, fields })
    markAllRead(user.id, event)
    return messagesAt(event)
      .filter(({ id }) => id > Number(fields.after))
      .map(({ id, person, text, sound, time }) => {
        const { avatar = '/static/head.png' } = personOf(person) ?? {}
        const team = staffAt(event).find(duty => duty.person === person)?.team ?? '选手'
        const name = `${team} ${realNameOf(person)}`
        return { id, name, avatar, text, sound, time: dateText(time).slice(11), isOwn: person === user.id }
      })
  },
  'POST /webim/message/send': ({ user, fields }) => {
    const { text = '', sound, key } = fields
    if (!text && !sound?.startsWith('data:audio/')) refuse('说点什么吧')
    const event = eventIn({ user, fields })
    const isThere = !!key && messagesAt(event).some(message => message.person === user.id && message.key === key)
    if (!isThere) addMessage(event, user.id, { text, sound, key })
    return answer('发送成功')
  },
})
