import type { Point } from '../map/ground'
import { residents } from './people'

const { zhe, man, ye, yuan, gu, yue, zhou, lu, ke, mu, he, qing } = residents

export interface Community {
  id: number
  title: string
  remark: string
  sport: string
  founder: number
  members: number[]
  /** How often they met this year. */
  meetings: number
  at: Point
  photo: string
}

/** Who does sport together. */
export const communities: Community[] = [
  {
    id: 1,
    title: '早八跑团',
    remark: '每天六点四十，望潮桥南集合，八点前散。',
    sport: '跑步',
    founder: zhe.id,
    members: [zhe, man, qing, lu, zhou].map(({ id }) => id),
    meetings: 312,
    at: [0, -200],
    photo: 'river-dawn-jog-zhe-man-2',
  },
  {
    id: 2,
    title: '栖云山野',
    remark: '周末上山，带走自己的垃圾和别人的一点。',
    sport: '徒步',
    founder: ye.id,
    members: [ye, qing, mu, zhou].map(({ id }) => id),
    meetings: 48,
    at: [-3300, -3250],
    photo: 'hills-spring-walk-ye-mu-8',
  },
  {
    id: 3,
    title: '东屿单车',
    remark: '不比快慢，比谁回来得早一点吃面。',
    sport: '骑行',
    founder: gu.id,
    members: [gu, ke, zhe].map(({ id }) => id),
    meetings: 96,
    at: [12900, 1650],
    photo: 'road-dusk-ride-gu-4',
  },
  {
    id: 4,
    title: '篮下见',
    remark: '每周六下午，鹭洲体育中心二号场。',
    sport: '篮球',
    founder: ke.id,
    members: [ke, yue, he].map(({ id }) => id),
    meetings: 51,
    at: [2080, -1340],
    photo: 'court-day-shoot-ke-4',
  },
  {
    id: 5,
    title: '一分钟跳绳',
    remark: '从十个开始，没有人会笑。',
    sport: '跳绳',
    founder: yuan.id,
    members: [yuan, lu, man, yue].map(({ id }) => id),
    meetings: 103,
    at: [-1300, 2900],
    photo: 'room-dawn-jump-yuan-5',
  },
]
