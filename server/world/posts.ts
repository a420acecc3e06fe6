import { dateText, inDays } from './dates'
import { residents } from './people'

const { qing, zhe, man, ye, yuan, gu, lu, zhou } = residents

export interface Post {
  id: number
  user: number
  text: string
  photos: string[]
  time: string
  likes: number
  comments: number
  /** A run that was shared: kilometres, time and pace. */
  run?: { distance: string; time: string; pace: string }
}

/** What people tell each other, the newest first. */
export const posts: Post[] = [
  {
    id: 8,
    user: zhe.id,
    text: '六点四十从望潮桥出发，江面起着薄雾，八公里跑完刚好赶上日出。明天半马，配速先稳住。',
    photos: ['river-dawn-jog-ye-2', 'track-day-sprint-zhe-9', 'hills-spring-14'],
    time: dateText(inDays(0, '8:12')),
    likes: 128,
    comments: 16,
  },
  {
    id: 7,
    user: man.id,
    text: '',
    photos: [],
    time: dateText(inDays(0, '7:35')),
    likes: 86,
    comments: 9,
    run: { distance: '8.02', time: '00:45:12', pace: "5'38''" },
  },
  {
    id: 6,
    user: qing.id,
    text: '周六栖云山徒步，还缺两位领队。',
    photos: [],
    time: dateText(inDays(-1, '17:20')),
    likes: 24,
    comments: 11,
  },
  {
    id: 5,
    user: gu.id,
    text: '环东屿第四十七圈，逆风。风是免费的教练。',
    photos: ['road-dusk-ride-gu-6', 'river-dusk-3'],
    time: dateText(inDays(-1, '16:48')),
    likes: 73,
    comments: 8,
  },
  {
    id: 4,
    user: yuan.id,
    text: '一分钟 142 个！上个月还是 90。',
    photos: ['room-day-jump-yuan-3'],
    time: dateText(inDays(-2, '20:05')),
    likes: 95,
    comments: 21,
  },
  {
    id: 3,
    user: ye.id,
    text: '北坡昨夜下过雨，第二个岔路口往左，右边的木梯在修。',
    photos: ['hills-dawn-walk-ye-5', 'hills-spring-9'],
    time: dateText(inDays(-3, '9:30')),
    likes: 61,
    comments: 7,
  },
  {
    id: 2,
    user: lu.id,
    text: '早上的泳池只有我和水。',
    photos: ['pool-day-4'],
    time: dateText(inDays(-4, '6:58')),
    likes: 44,
    comments: 3,
  },
  {
    id: 1,
    user: zhou.id,
    text: '今天一万零三步，多的三步是找钥匙。',
    photos: ['road-dawn-walk-zhou-7'],
    time: dateText(inDays(-5, '10:15')),
    likes: 157,
    comments: 32,
  },
]
