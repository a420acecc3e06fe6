import type { Point } from '../map/ground'
import { next } from './dates'

export interface CityEvent {
  id: number
  title: string
  start: Date
  place: string
  at: Point
  /** In kilometres, for races. */
  distance?: number
  /** In yuan. */
  fee: number
  entrants: number
  limit: number
  /** Name of its photograph. */
  photo: string
}

/** What the city does together. */
export const events: CityEvent[] = [
  {
    id: 1,
    title: '冬季半程马拉松',
    start: next(0, '7:30'),
    place: '望潮桥南',
    at: [-30, -260],
    distance: 21.1,
    fee: 80,
    entrants: 4862,
    limit: 5000,
    photo: 'road-day-sprint-zhe-ye-5',
  },
  {
    id: 2,
    title: '鸢江环湖夜跑',
    start: next(4, '19:00'),
    place: '澄湖公园东门',
    at: [4350, 3150],
    distance: 8,
    fee: 0,
    entrants: 236,
    limit: 500,
    photo: 'river-dusk-run-man-gu-3',
  },
  {
    id: 3,
    title: '栖云山晨间徒步',
    start: next(6, '8:00'),
    place: '栖云山步道驿站',
    at: [-3300, -3250],
    distance: 12,
    fee: 0,
    entrants: 58,
    limit: 80,
    photo: 'hills-spring-walk-ye-qing-8',
  },
  {
    id: 4,
    title: '东屿环岛骑行',
    start: next(0, '9:00'),
    place: '东屿灯塔广场',
    at: [12900, 1650],
    distance: 26,
    fee: 30,
    entrants: 174,
    limit: 300,
    photo: 'road-dawn-ride-gu-2',
  },
  {
    id: 5,
    title: '市民篮球三人赛',
    start: next(6, '14:00'),
    place: '鹭洲体育中心',
    at: [2080, -1340],
    fee: 60,
    entrants: 31,
    limit: 32,
    photo: 'court-day-shoot-ke-yue-4',
  },
]
