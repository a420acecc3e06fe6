import { endpoints, refuse, say } from '../../api'
import { signedUpVolunteers, isVolunteer, addVolunteer } from '../../data/events/entries'
import { events } from '../../data/events/events'

const recruitingEvent = (id?: string) =>
  events.find(({ volunteers }) => volunteers?.id === Number(id)) ?? refuse('招募不存在')

/** Calls for volunteers, and signing up for them. */
export default endpoints({
  'GET /addons/match/match_recruit/info': ({ user, fields }) => {
    const event = recruitingEvent(fields.id)
    const { text, until } = event.volunteers!
    const hasSignedUp = signedUpVolunteers.some(({ person, event: helped }) => person === user.id && helped === event)
    return {
      recruit_content: text,
      match_id: event.id,
      info_status: until > new Date() ? '报名中' : '已结束',
      user_status: hasSignedUp ? '已报名' : '未报名',
    }
  },
  'POST /addons/match/match_vol_position/list': ({ fields }) => {
    const { volunteers } = events.find(({ id }) => id === Number(fields.match_id)) ?? refuse('赛事不存在')
    return { rows: volunteers?.positions.map(({ id, title }) => ({ id, name: title })) ?? [] }
  },
  'POST /addons/match/match_user/create': ({ user, fields }) => {
    addVolunteer(user.id, Number(fields.recruit_id), Number(fields.position_id))
    return say('报名成功，感谢您的加入')
  },
  'GET /addons/match/match_user/get_vol_info': ({ user }) =>
    isVolunteer(user.id) ? { integral_level: 2 } : refuse('您还不是志愿者'),
})
