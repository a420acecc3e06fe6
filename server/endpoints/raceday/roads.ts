import { endpoints, refuse, say } from '../../api'
import { dateText } from '../../data/dates'
import { closeRoad, reopenRoad, roadsAt, stateOfRoad, type RoadClosure } from '../../data/raceday/roads'
import { dutyAt } from '../../data/raceday/staff'

const STATUS = { waiting: 0, closed: 1, released: 3, open: 4 }

/**
 * Whether the filter of the list includes a road. The filter for closed roads includes those that may be opened again.
 */
const isIn = (filter: string, road: RoadClosure) => {
  const status = STATUS[stateOfRoad(road)]
  return filter === '*' || status === Number(filter) || (filter === '1' && status === STATUS.released)
}

const rowOf = (road: RoadClosure) => ({
  id: road.id,
  road_name: road.title,
  lng: road.place[0],
  lat: road.place[1],
  status: STATUS[stateOfRoad(road)],
  lock_time_text: dateText(road.from),
  cfm_lock_time_text: road.closed ? dateText(road.closed) : '-',
  cfm_unlock_time_text: road.reopened ? dateText(road.reopened) : '-',
})

/** Roads that marshals close for a race, and open again. */
export default endpoints({
  'GET /addons/match/Combined/getSecurityRoads': ({ user, fields }) => {
    const { event, class: duty } = dutyAt(user.id, fields.match_id)
    const roads = duty === 'marshal' ? roadsAt(event) : []
    const count = (filter: string) => roads.filter(road => isIn(filter, road)).length
    return {
      items: roads.filter(road => isIn(fields.status ?? '*', road)).map(rowOf),
      count: { s_s: count('*'), s_0: count('0'), s_1: count('1'), s_4: count('4') },
    }
  },
  'POST /addons/match/Combined/violationSecurityRoad': ({ user, fields }) => {
    const { event, class: duty } = dutyAt(user.id, fields.match_id)
    if (duty !== 'marshal') refuse('只有赛道组可以封锁道路')
    const isClosing = fields.status === '1'
    ;(isClosing ? closeRoad : reopenRoad)(event, Number(fields.road_id))
    return say(isClosing ? '道路已封锁' : '道路已解封')
  },
})
