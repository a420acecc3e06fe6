import { placeOf, type Place, type Point } from '../../map/ground'
import { refuse } from '../../refusal'
import { minutesAfter } from '../dates'
import { eventOf, type CityEvent } from '../events/events'

/** A road that has to be empty while a race comes by. */
export interface RoadClosure {
  id: number
  event: CityEvent
  title: string
  place: Place
  /** When the road has to be closed, and when the last runner has passed it. */
  from: Date
  to: Date
  closed?: Date
  reopened?: Date
}

const roads: RoadClosure[] = []

export const roadsAt = (event: CityEvent) => roads.filter(road => road.event === event)

export const stateOfRoad = ({ closed, reopened, to }: RoadClosure) =>
  reopened ? 'open' : !closed ? 'waiting' : to <= new Date() ? 'released' : 'closed'

const roadAt = (event: CityEvent, id: number) => roadsAt(event).find(road => road.id === id) ?? refuse('道路不存在')

export function closeRoad(event: CityEvent, id: number) {
  const road = roadAt(event, id)
  if (road.closed) refuse('这条道路已经封锁')
  road.closed = new Date()
}

export function reopenRoad(event: CityEvent, id: number) {
  const road = roadAt(event, id)
  const state = stateOfRoad(road)
  if (state === 'open') refuse('这条道路已经解封')
  if (state !== 'released') refuse('还没有收到解封指令')
  road.reopened = new Date()
}

const addRoad = (
  event: CityEvent,
  title: string,
  at: Point,
  known: Pick<RoadClosure, 'from' | 'to'> & Partial<RoadClosure>,
) => void roads.push({ id: roads.length + 1, event, title, place: placeOf(at), ...known })

const ago = (minutes: number) => minutesAfter(new Date(), -minutes)
const [today, sunday] = [eventOf(6), eventOf(1)]
addRoad(today, '文津桥北口', [1500, 230], { from: ago(-20), to: ago(-90) })
addRoad(today, '望潮路与江岸绿道路口', [-30, 230], { from: ago(-35), to: ago(-120) })
addRoad(today, '海棠桥北口', [3060, 250], { from: ago(80), to: ago(-60), closed: ago(84) })
addRoad(today, '白鹭桥北口', [-3300, 260], { from: ago(150), to: ago(10), closed: ago(152) })
addRoad(today, '西口码头前广场', [-6100, 240], { from: ago(240), to: ago(95), closed: ago(243), reopened: ago(88) })
const morning = minutesAfter(sunday.start, -60)
addRoad(sunday, '望潮桥南路口', [-30, -260], { from: morning, to: sunday.end })
addRoad(sunday, '鸢江南路与文津桥路口', [1500, -280], { from: morning, to: sunday.end })
