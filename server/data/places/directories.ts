import { refuse } from '../../refusal'
import type { Point } from '../../map/ground'
import { districts, samplePhoneNumber } from '../city'
import { grounds, groundsOf, type Ground } from './grounds'

/** The shops that sell tickets of the sports lottery. Each shop has a number on its door. */
export const lotteryOutlets = () =>
  groundsOf('体彩网点').map((ground, at) => ({ ground, number: String(4701001 + at) }))
export const lotteryOutletOf = (id: number) =>
  lotteryOutlets().find(({ ground }) => ground.id === id) ?? refuse('网点不存在')
export type LotteryOutlet = { ground: Ground; number: string }

/** People who organise sport for others. Without a district they do so for the whole city. */
export interface Organisation {
  id: number
  name: string
  district?: string
  contact: string
  phone: string
  icon: string
  photo: string
  about: string
}

const SPORTS: [name: string, icon: string, photo: string][] = [
  ['田径', 'person-simple-run-blue', 'track-day-run'],
  ['篮球', 'basketball-sun', 'court-day-shoot'],
  ['足球', 'soccer-ball-mint', 'pitch-day-sprint'],
  ['羽毛球', 'racquet-violet', 'hall-spring-smash'],
  ['乒乓球', 'ping-pong-coral', 'hall-day-lunge'],
  ['游泳', 'person-simple-swim-blue', 'pool-day'],
  ['自行车', 'bicycle-coral', 'road-day-ride'],
  ['登山', 'mountains-mint', 'hills-dawn-walk'],
  ['太极拳', 'person-simple-tai-chi-violet', 'river-dawn-stretch'],
  ['瑜伽', 'flower-lotus-coral', 'room-dawn-stretch'],
  ['帆船', 'sailboat-blue', 'river-dusk'],
  ['网球', 'tennis-ball-mint', 'hall-dawn-lunge'],
  ['跳绳', 'lasso-sun', 'track-spring-jump'],
]
const CONTACTS = ['周敏', '陆川', '沈知远', '何苗', '江一帆', '许诺', '罗青', '宋岩', '唐可', '顾言']

const organisation = (id: number, [sport, icon, photo]: (typeof SPORTS)[number], district?: string): Organisation => ({
  id,
  name: `${district ?? 'Quenlo市'}${sport}协会`,
  district,
  contact: CONTACTS[id % CONTACTS.length]!,
  phone: samplePhoneNumber(88_661_000 + id * 7),
  icon,
  photo: `${photo}-wide-${id % 9}`,
  about: `<p>${district ?? '全市'}${sport}爱好者自己的组织，每月办一次公开活动，每年办一次比赛，欢迎零基础的人来。</p><p>入会不收费，带上身份证到任意一次活动现场登记即可。</p>`,
})

export const organisations: Organisation[] = [undefined, ...districts.map(({ name }) => name)]
  .flatMap((district, at) => (at ? SPORTS.slice(at - 1, at + 2) : SPORTS).map(sport => ({ sport, district })))
  .map(({ sport, district }, at) => organisation(at + 1, sport, district))

export const organisationOf = (id: number) =>
  organisations.find(organisation => organisation.id === id) ?? refuse('组织不存在')

/** Where people have their fitness measured. */
export interface FitnessStation {
  id: number
  name: string
  district: string
  address: string
  at: Point
  phone: string
  hours: [from: string, to: string]
  items: string[]
  photo: string
  /** Ids of the people who have the station among their favourites. */
  collectors: Set<number>
}

const MEASUREMENTS = [
  '身高体重',
  '肺活量',
  '握力',
  '坐位体前屈',
  '闭眼单脚站立',
  '反应时',
  '台阶试验',
  '纵跳',
  '俯卧撑',
  '体成分',
]
const halls = grounds.filter(({ kind }) => kind === '文体中心')

export const fitnessStations: FitnessStation[] = halls.map(({ name, district, address, at }, index) => ({
  id: index + 1,
  name: name.replace('文体中心', '体质监测站'),
  district,
  address,
  at,
  phone: samplePhoneNumber(88_771_001 + index * 13),
  hours: ['09:00', index % 3 ? '17:00' : '20:00'],
  items: MEASUREMENTS.slice(0, 6 + (index % 5)),
  photo: ['room-day-stretch-he-2', 'hall-day-lunge-mu-4', 'room-dawn-squat-man-6'][index % 3]!,
  collectors: new Set(),
}))

export const fitnessStationOf = (id: number) =>
  fitnessStations.find(station => station.id === id) ?? refuse('监测站不存在')
