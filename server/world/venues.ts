import type { Point } from '../map/ground'

export interface Venue {
  id: number
  name: string
  sport: string
  address: string
  at: Point
  phone: string
  open: string
  /** Yuan an hour; nothing where everybody may come as they like. */
  price: number
  score: number
  photo: string
}

/** Where the city does sport. */
export const venues: Venue[] = [
  {
    id: 1,
    name: '鹭洲体育中心',
    sport: '篮球',
    address: '鹭洲区体育路88号',
    at: [2080, -1340],
    phone: '0470-88602101',
    open: '06:30-22:00',
    price: 80,
    score: 4.8,
    photo: 'court-day-shoot-ke-1',
  },
  {
    id: 2,
    name: '望潮游泳馆',
    sport: '游泳',
    address: '鹭洲区清波街16号',
    at: [620, -760],
    phone: '0470-88602102',
    open: '06:00-21:30',
    price: 35,
    score: 4.7,
    photo: 'pool-day-2',
  },
  {
    id: 3,
    name: '学府羽毛球馆',
    sport: '羽毛球',
    address: '松陵区学府路120号',
    at: [-3400, 3580],
    phone: '0470-88602103',
    open: '08:00-22:00',
    price: 45,
    score: 4.6,
    photo: 'hall-spring-smash-he-3',
  },
  {
    id: 4,
    name: '江口足球公园',
    sport: '足球',
    address: '鹭洲区鸢江北路301号',
    at: [6900, 800],
    phone: '0470-88602104',
    open: '07:00-22:30',
    price: 260,
    score: 4.5,
    photo: 'pitch-day-sprint-zhe-4',
  },
  {
    id: 5,
    name: '白鹭洲网球场',
    sport: '网球',
    address: '鹭洲区白鹭路9号',
    at: [-2150, 480],
    phone: '0470-88602105',
    open: '07:00-21:00',
    price: 60,
    score: 4.7,
    photo: 'hall-dawn-lunge-mu-5',
  },
  {
    id: 6,
    name: '南浦社区健身房',
    sport: '健身',
    address: '鹭洲区南浦路45号',
    at: [1750, -2700],
    phone: '0470-88602106',
    open: '06:30-22:30',
    price: 20,
    score: 4.4,
    photo: 'room-day-squat-yue-6',
  },
  {
    id: 7,
    name: '东屿帆船基地',
    sport: '帆船',
    address: '东屿区帆影路1号',
    at: [14100, 3050],
    phone: '0470-88602107',
    open: '09:00-17:30',
    price: 180,
    score: 4.9,
    photo: 'river-day-7',
  },
  {
    id: 8,
    name: '栖云山步道驿站',
    sport: '徒步',
    address: '栖云区栖云路200号',
    at: [-3250, -3200],
    phone: '0470-88602108',
    open: '全天开放',
    price: 0,
    score: 4.9,
    photo: 'hills-spring-walk-ye-8',
  },
]
