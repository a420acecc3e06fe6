import { endpoints, open, paged, photoUrl, refuse, say } from '../../api'
import { dateText } from '../../data/dates'
import { eventOf, events, type CityEvent } from '../../data/events/events'
import { personOf } from '../../data/people/people'
import { arrivedOn, moveCountsOf, stepOn, stepsOf } from '../../data/events/step-maps'

const mapOf = (id?: string) => {
  const event = eventOf(Number(id))
  return { event, ...(event.steps ?? refuse('活动不存在')) }
}
const CITY_POSITIONS = [8, 66, 36, 60, 68, 64, 76, 49, 44, 42, 12, 35, 20, 20, 58, 12]
const CAMPUS_POSITIONS = [46, 72, 26, 59, 9, 41, 70, 30, 85, 41, 68, 60]

/**
 * The points of a map on which users move forward by burning kilocalories. Ids count down to 1 on the city map, and up
 * from 1 on the campus map.
 */
function pointsOf(event: CityEvent, person: number) {
  const { points, hasLandmarks } = event.steps!
  const reached = stepsOf(person, event).length
  const places = hasLandmarks ? CAMPUS_POSITIONS : CITY_POSITIONS
  const point = (title: string, at: number, isOpen: boolean) => ({
    id: hasLandmarks ? at + 1 : points.length - at,
    title,
    remark: title,
    state: isOpen ? 1 : 0,
    position_style: `position:absolute;left:${places[2 * at]}%;top:${places[2 * at + 1]}%;`,
    bg_cover: photoUrl(`${hasLandmarks ? 'track' : 'river'}-spring-walk-${at + 1}`),
  })
  const rows = points.map((title, at) => point(title, at + (hasLandmarks ? 1 : 0), at < reached))
  return hasLandmarks ? [point('起始点', 0, true), ...rows] : rows
}

export default endpoints({
  'GET /api/v1/kvra/Online_Marathon/list': open(({ fields }) => {
    const rows = events
      .filter(({ steps }) => steps)
      .map(({ id, title, photo: name, groups }) => ({
        ...{ id, title, url: '', cover: photoUrl(`${name}-wide`), bg: photoUrl(`${name}-wide`) },
        joins: groups.reduce((sum, { entered }) => sum + entered, 0),
      }))
    return say('获取成功', paged(rows, fields))
  }),
  'GET /api/v1/kvra/Online_Marathon/detail': ({ user, fields }) => pointsOf(mapOf(fields.id).event, user.id),
  'POST /api/v1/kvra/Online_Marathon/postionDetail': ({ user, fields }) => {
    const city = events.find(({ steps }) => steps && !steps.hasLandmarks)!
    return pointsOf(city, user.id).find(({ id }) => id === Number(fields.id)) ?? refuse('点位不存在')
  },
  'GET /api/v1/kvra/Online_Marathon/userSportData': ({ user, fields }) => {
    const { event, kcal, daily } = mapOf(fields.id)
    const { left, used, towards } = moveCountsOf(user.id, event)
    // `steps` holds the kilocalories that a move on the map costs, `total_steps` those that the user has burnt towards
    // the next move.
    return say('获取成功', {
      ...{ steps: kcal, total_steps: Math.round(towards), surpluscount: left, unlocks: used, jump_grid: daily },
      ...{ open_ranking: 1, open_rule: 1 },
    })
  },
  'POST /api/v1/kvra/Online_Marathon/userUnlock': ({ user, fields }) => {
    const { event } = mapOf(fields.omid)
    const next = pointsOf(event, user.id).find(({ state }) => !state)
    if (next && next.id !== Number(fields.pid)) refuse('请按顺序移动')
    stepOn(user.id, event.id)
  },
  'GET /api/v1/kvra/Online_Marathon/appRanking': ({ user, fields }) => {
    const rows = arrivedOn(mapOf(fields.id).event).map(({ person, time }, at) => {
      const { avatar, nickname } = personOf(person) ?? refuse('用户不存在')
      return { person, rownum: at + 1, avatar, nickname, time: dateText(time) }
    })
    const own = rows.find(({ person }) => person === user.id)
    const { avatar, nickname } = user
    return {
      rankingdata: paged(rows, fields, 20),
      myuser: { avatar, nickname, rownum: own?.rownum ?? '---', createtime: own?.time ?? '---' },
    }
  },
})
