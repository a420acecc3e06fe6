import { refuse } from '../../refusal'
import type { Point } from '../../map/ground'
import { samplePhoneNumber } from '../city'
import { inDays, minutesAfter, nextWeekday, weekdayOf } from '../dates'
import { grounds } from './grounds'
import { sampleUsers } from '../people/people'

/** The categories in lists of venues. The app has its own picture for each. */
export const venueCategories = [
  { id: 1, title: '体育馆' },
  { id: 2, title: '百姓健身房' },
  { id: 3, title: '健身步道' },
  { id: 4, title: '运动场' },
]

/** A venue's courts for one sport. */
export interface CourtKind {
  id: number
  sport: string
  /** Number of courts for this sport. */
  courts: number
  /** Yuan an hour; in the evening and at weekends a quarter more. */
  price: number
  /** Points that an hour costs in addition to the price. */
  points: number
}

export interface TicketType {
  id: number
  title: string
  yuan: number
  /** The full price, if the ticket is reduced. */
  was: number
  points: number
  remark: string
}

export interface VenueActivity {
  id: number
  title: string
  start: Date
  end: Date
  remark: string
}

export interface Venue {
  id: number
  name: string
  category: number
  sports: string[]
  address: string
  district: string
  at: Point
  phone: string
  open: string
  /** Hours during the day when no court can be booked. */
  closed: number[]
  /** Whether visitors pay nothing, and only reserve a day. */
  isFree: boolean
  courts: CourtKind[]
  tickets: TicketType[]
  activities: VenueActivity[]
  equipment: string[]
  /** Doors that visitors open by scanning the code beside them. */
  doors: { code: string; name: string }[]
  /** Ids of the people who work at the venue. The first one leads it. */
  staff: number[]
  visitors: { today: number; now: number }
  score: number
  photo: string
}

export const REFUND_TEXT = '开场前24小时可全额退款，请致电场馆办理；24小时内不退不改。'

const HOURLY_PRICES: Record<string, number> = { 篮球: 80, 羽毛球: 45, 足球: 260, 网球: 60, 乒乓球: 25 }
let lastId = 0

const court = (sport: string, courts: number, points = 0): CourtKind => ({
  id: ++lastId,
  sport,
  courts,
  price: HOURLY_PRICES[sport] ?? 50,
  points,
})

const ticket = (title: string, yuan: number, was: number, points = 0): TicketType => ({
  id: ++lastId,
  title,
  yuan,
  was,
  points,
  remark: '<p>购买后30天内有效，一张一人，入场时出示二维码。</p><p>未使用的票可以随时退款。</p>',
})

const activity = (title: string, start: Date, minutes: number, remark: string): VenueActivity => ({
  id: ++lastId,
  title,
  start,
  end: minutesAfter(start, minutes),
  remark,
})

const { yue, he, mu } = sampleUsers

/** A small venue. Its phone number, visitors and score are made up from its id. */
const smallVenue = (
  [id, name, category, district, address, photo]: [number, string, number, string, string, string],
  at: Point,
  sports: string[],
  courts: CourtKind[] = [],
): Venue => ({
  ...emptyVenue,
  ...{ id, name, category, district, address: district + address, photo, at, sports, courts },
  phone: samplePhoneNumber(88_602_100 + id),
  open: courts.length ? '08:00-22:00' : '全天开放',
  isFree: !courts.length,
  visitors: { today: 40 + ((id * 37) % 160), now: 2 + ((id * 7) % 20) },
  score: 4.2 + (id % 6) / 10,
})
const emptyVenue = {
  isFree: false,
  closed: [],
  courts: [],
  tickets: [],
  activities: [],
  equipment: [],
  doors: [],
  staff: [],
}

export const venues: Venue[] = [
  {
    ...emptyVenue,
    id: 1,
    name: '鹭洲体育中心',
    category: 1,
    sports: ['篮球', '羽毛球', '乒乓球'],
    address: '鹭洲区体育路88号',
    district: '鹭洲区',
    at: [2080, -1340],
    phone: samplePhoneNumber(88_602_101),
    open: '06:30-22:00',
    courts: [court('篮球', 4), court('羽毛球', 8), court('乒乓球', 6, 5)],
    tickets: [ticket('田径场单次票', 10, 15), ticket('健身区月票', 168, 238)],
    activities: [
      activity('周二力量小课', nextWeekday(2, '19:00'), 90, '阿岳教练带练，零基础可来。请穿运动鞋，带一条毛巾。'),
      activity('市民羽毛球公开课', inDays(5, '18:30'), 90, '先教步法再拿球拍。名额24人，到场签到。'),
    ],
    equipment: ['篮球架', '羽毛球网', '乒乓球台', '发球机', '计分牌'],
    doors: [{ code: 'D0101', name: '东门闸机' }],
    staff: [yue.id, he.id],
    visitors: { today: 1286, now: 214 },
    score: 4.8,
    photo: 'court-day-shoot-ke-1',
  },
  {
    ...emptyVenue,
    id: 2,
    name: '望潮游泳馆',
    category: 1,
    sports: ['游泳'],
    address: '鹭洲区清波街16号',
    district: '鹭洲区',
    at: [620, -760],
    phone: samplePhoneNumber(88_602_102),
    open: '06:00-21:30',
    tickets: [ticket('游泳单次票', 35, 45), ticket('早场票 6:00-8:00', 20, 35, 10), ticket('游泳儿童票', 18, 0)],
    activities: [
      activity(
        '少儿游泳启蒙课',
        nextWeekday(6, '9:30'),
        60,
        '六到十二岁，一位教练带四个孩子。家长在池边陪着，泳帽必带。',
      ),
      activity('成人自由泳入门', inDays(6, '19:30'), 60, '会憋气就可以来，泳帽必带。'),
    ],
    equipment: ['浮板', '打水板', '泳圈', '救生杆'],
    visitors: { today: 642, now: 58 },
    score: 4.7,
    photo: 'pool-day-2',
  },
  {
    ...emptyVenue,
    id: 3,
    name: '学府羽毛球馆',
    category: 1,
    sports: ['羽毛球'],
    address: '松陵区学府路120号',
    district: '松陵区',
    at: [-3400, 3580],
    phone: samplePhoneNumber(88_602_103),
    open: '08:00-22:00',
    closed: [12],
    courts: [court('羽毛球', 6)],
    equipment: ['羽毛球网', '穿线机', '租借球拍'],
    staff: [he.id],
    visitors: { today: 318, now: 41 },
    score: 4.6,
    photo: 'hall-spring-smash-he-3',
  },
  {
    ...emptyVenue,
    id: 4,
    name: '江口足球公园',
    category: 4,
    sports: ['足球'],
    address: '鹭洲区鸢江北路301号',
    district: '鹭洲区',
    at: [6900, 800],
    phone: samplePhoneNumber(88_602_104),
    open: '07:00-22:30',
    courts: [court('足球', 3)],
    equipment: ['球门', '训练背心', '标志桶'],
    visitors: { today: 205, now: 36 },
    score: 4.5,
    photo: 'pitch-day-sprint-zhe-4',
  },
  {
    ...emptyVenue,
    id: 5,
    name: '白鹭洲网球场',
    category: 4,
    sports: ['网球'],
    address: '鹭洲区白鹭路9号',
    district: '鹭洲区',
    at: [-2150, 480],
    phone: samplePhoneNumber(88_602_105),
    open: '07:00-21:00',
    courts: [court('网球', 4, 10)],
    equipment: ['球网', '发球机', '捡球筐'],
    visitors: { today: 97, now: 12 },
    score: 4.7,
    photo: 'hall-dawn-lunge-mu-5',
  },
  {
    ...emptyVenue,
    id: 6,
    name: '南浦百姓健身房',
    category: 2,
    sports: ['健身', '瑜伽'],
    address: '鹭洲区南浦路45号',
    district: '鹭洲区',
    at: [1750, -2700],
    phone: samplePhoneNumber(88_602_106),
    open: '06:30-22:30',
    isFree: true,
    activities: [activity('午间拉伸二十分钟', inDays(1, '12:10'), 20, '穿着上班的衣服也能做。')],
    equipment: ['跑步机', '划船机', '哑铃区', '瑜伽垫'],
    doors: [{ code: 'D0601', name: '南门' }],
    staff: [yue.id],
    visitors: { today: 164, now: 23 },
    score: 4.4,
    photo: 'room-day-squat-yue-6',
  },
  {
    ...emptyVenue,
    id: 7,
    name: '东屿帆船基地',
    category: 4,
    sports: ['帆船'],
    address: '东屿区帆影路1号',
    district: '东屿区',
    at: [14100, 3050],
    phone: samplePhoneNumber(88_602_107),
    open: '09:00-17:30',
    tickets: [ticket('体验航行 60分钟', 180, 260), ticket('双人帆船半日', 420, 560)],
    equipment: ['帆船', '桨板', '救生衣'],
    visitors: { today: 46, now: 9 },
    score: 4.9,
    photo: 'river-day-7',
  },
  {
    ...emptyVenue,
    id: 8,
    name: '栖云山步道驿站',
    category: 3,
    sports: ['徒步'],
    address: '栖云区栖云路200号',
    district: '栖云区',
    at: [-3250, -3200],
    phone: samplePhoneNumber(88_602_108),
    open: '全天开放',
    isFree: true,
    equipment: ['登山杖', '头灯', '急救箱'],
    staff: [mu.id],
    visitors: { today: 421, now: 37 },
    score: 4.9,
    photo: 'hills-spring-walk-ye-8',
  },
  {
    ...emptyVenue,
    id: 9,
    name: '学府街道第三社区百姓健身房（综合楼）',
    category: 2,
    sports: ['健身', '乒乓球'],
    address: '松陵区学府路31号',
    district: '松陵区',
    at: [-4600, 3560],
    phone: samplePhoneNumber(88_602_109),
    open: '07:00-22:00',
    isFree: true,
    equipment: ['跑步机', '乒乓球台', '杠铃'],
    doors: [{ code: 'D0901', name: '正门' }],
    staff: [he.id],
    visitors: { today: 118, now: 16 },
    score: 4.3,
    photo: 'room-dawn-squat-man-4',
  },
  smallVenue(
    [10, '海棠羽毛球馆', 1, '鹭洲区', '海棠路21号', 'hall-day-smash-man-10'],
    [3200, 1000],
    ['羽毛球'],
    [court('羽毛球', 20)],
  ),
  smallVenue(
    [11, '槐荫乒乓球馆', 1, '鹭洲区', '槐荫路52号', 'hall-spring-lunge-gu-11'],
    [150, 1760],
    ['乒乓球'],
    [court('乒乓球', 12)],
  ),
  smallVenue([12, '清波篮球公园', 4, '鹭洲区', '清波街88号', 'court-dusk-shoot-zhe-12'], [-1200, -890], ['篮球']),
  smallVenue([13, '钟楼公园步道', 3, '鹭洲区', '钟楼路15号', 'hills-day-jog-zhou-13'], [-1300, 2900], ['跑步', '徒步']),
  smallVenue(
    [14, '澄湖环湖步道', 3, '鹭洲区', '海棠路140号', 'river-spring-run-lu-14'],
    [3650, 3850],
    ['跑步', '骑行'],
  ),
  smallVenue(
    [15, '白鹭社区健身角', 2, '鹭洲区', '白鹭路66号', 'room-spring-stretch-yuan-15'],
    [-3480, 900],
    ['健身', '太极'],
  ),
  smallVenue(
    [16, '松陵全民健身中心', 1, '松陵区', '松陵大道9号', 'court-dawn-jump-ke-16'],
    [-3700, 5900],
    ['篮球', '羽毛球', '乒乓球', '游泳', '足球', '健身', '瑜伽'],
    [court('篮球', 2), court('羽毛球', 10), court('足球', 1)],
  ),
]

export const venueOf = (id: number): Venue =>
  [...venues, ...grounds].find(venue => venue.id === id) ?? refuse('场馆不存在')

/** The full hours for which a venue is open, as courts are booked by the hour. */
export function hoursOf({ open }: Venue) {
  const [from = 8, minutes = 0, to = 22] = (open.match(/\d+/g) ?? []).map(Number)
  const first = minutes ? from + 1 : from
  return Array.from({ length: to - first }, (_, at) => first + at)
}

/**
 * How many people have visited a venue today, and how many are there now. Outside of opening hours, nobody is there.
 */
export function visitorsOf(venue: Venue): Venue['visitors'] {
  const { today, now } = venue.visitors
  const hours = hoursOf(venue)
  const hasCome = (hour: number) => minutesAfter(inDays(0), hour * 60) <= new Date()
  const begun = hours.filter(hasCome).length
  const isOpen = begun > 0 && !hasCome(hours.at(-1)! + 1)
  const soFar = Math.round((today * begun) / hours.length)
  return { today: soFar, now: isOpen ? Math.min(now, soFar) : 0 }
}

/** Today and the six days after it. */
export const daysAhead = () => Array.from({ length: 7 }, (_, at) => inDays(at))

export const priceOf = ({ price }: CourtKind, day: Date, hour: number) =>
  hour >= 18 || weekdayOf(day) % 6 === 0 ? price * 1.25 : price
