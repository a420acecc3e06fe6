import { randomUUID } from 'node:crypto'
import { CITY, districts, PROVINCE } from '../city'

export type Provider = 'wechat' | 'qq' | 'apple'

/** Kinds of notices that users can turn off. The last stands for all of them. */
export const noticeKinds = ['iscomments', 'isfabulous', 'ismy', 'isaddfans', 'isprivate', 'isglobal'] as const
export type NoticeKind = (typeof noticeKinds)[number]

/** The user's identity, as on their identity card. It is proven only if `isMatched`. */
export interface Identity {
  realname: string
  card: string
  sex: string
  nation: string
  /** Whether the person's face was checked against their name and identity number. */
  isMatched: boolean
}

export interface Person {
  id: number
  /** The session token, which proves that a request is by this person. It changes with the password. */
  token: string
  /** Empty while no phone is bound. */
  mobile: string
  email: string
  password: string
  /** Ids of the user in other apps, by which they can sign in. */
  third: Partial<Record<Provider, string>>
  /** The user's name in the shop. They may sign in with it. */
  username: string
  nickname: string
  avatar: string
  /** 1 male, 2 female, 0 not said. */
  gender: number
  birthday: string
  bio: string
  province: string
  city: string
  area: string
  street: string
  height: number
  weight: number
  /** Ids of the sports that the person likes. */
  likes: number[]
  /** Kinds of notices that the person has turned off. */
  muted: NoticeKind[]
  /** Number of followers in the sample data. */
  followers: number
  identity?: Identity
  /** What the user last entered in the form for entrants of events. */
  entrant?: Partial<Record<string, string>>
}

/** Everybody's password in the sample data. */
const PASSWORD = '123456'

let lastId = 0

export function newPerson(known: Partial<Person>): Person {
  const id = ++lastId
  return {
    id,
    token: randomUUID(),
    mobile: '',
    email: '',
    password: '',
    third: {},
    username: `跑友${1000 + id}`,
    nickname: `跑友${1000 + id}`,
    avatar: '/uploads/avatar-guest.png',
    gender: 0,
    birthday: '',
    bio: '',
    province: '',
    city: '',
    area: '',
    street: '',
    height: 0,
    weight: 0,
    likes: [],
    muted: [],
    followers: 0,
    ...known,
  }
}

/** A sample user. Their token stays the same after a restart, so that nobody has to sign in again. */
function sampleUser(name: string, realname: string, known: Partial<Person>) {
  const person = newPerson({
    token: `sample-${name}`,
    username: realname,
    avatar: `/uploads/avatar-${name}.png`,
    password: PASSWORD,
    province: PROVINCE,
    city: CITY,
    ...known,
  })
  const sex = person.gender === 1 ? '男' : '女'
  person.identity = { realname, card: idNumber(person), sex, nation: '汉', isMatched: true }
  return person
}

/** The number of a person's identity card: district, birthday, a serial number, and a check digit. */
export function idNumber({ id, area, birthday, gender }: Person) {
  const code = districts.find(({ name }) => name === area)?.code ?? districts[0]!.code
  const serial = String(10 + (id % 90)) + (gender === 1 ? 7 : 4)
  const digits = code + (birthday || '1999-02-22').replaceAll('-', '') + serial
  const sum = [...digits].reduce((sum, digit, i) => sum + Number(digit) * (2 ** (17 - i) % 11), 0)
  return digits + '10X98765432'[sum % 11]
}

/** The main sample users. Other sample data refers to them, such as by `sampleUsers.zhe.id`. */
export const sampleUsers = {
  qing: sampleUser('qing', '许青禾', {
    nickname: '许青禾',
    mobile: '13800138000',
    email: 'qinghe@example.com',
    gender: 2,
    birthday: '1998-04-12',
    bio: '周末在栖云山，平时在江边',
    area: '鹭洲区',
    street: '望潮街道',
    height: 168,
    weight: 56,
    likes: [1, 2, 6],
    followers: 72,
  }),
  zhe: sampleUser('zhe', '陈哲', {
    nickname: '早八跑团阿哲',
    // With this id, the simulated sign-in through another app finds an account that has a phone number.
    third: { wechat: 'sample-zhe', qq: 'sample-zhe', apple: 'sample-zhe' },
    mobile: '13800138001',
    gender: 1,
    birthday: '1994-09-03',
    bio: '早上八点以前跑完今天的十公里',
    area: '鹭洲区',
    street: '鸢江街道',
    height: 178,
    weight: 66,
    likes: [1],
    followers: 108,
  }),
  man: sampleUser('man', '林小满', {
    nickname: '林小满',
    mobile: '13800138002',
    gender: 2,
    birthday: '1996-05-21',
    bio: '慢慢跑，跑很久',
    area: '鹭洲区',
    street: '白鹭街道',
    height: 163,
    weight: 50,
    likes: [1, 7],
    followers: 96,
  }),
  ye: sampleUser('ye', '叶知秋', {
    nickname: '山野小叶',
    mobile: '13800138003',
    gender: 2,
    birthday: '1992-10-17',
    bio: '徒步领队，认得栖云山每一条岔路',
    area: '栖云区',
    street: '云门街道',
    height: 166,
    weight: 55,
    likes: [2, 1],
    followers: 96,
  }),
  yuan: sampleUser('yuan', '唐苑', {
    nickname: '汤圆不加糖',
    mobile: '13800138004',
    gender: 2,
    birthday: '2000-02-15',
    bio: '跳绳从十个到一千个',
    area: '松陵区',
    street: '学府街道',
    height: 160,
    weight: 54,
    likes: [8, 7],
    followers: 84,
  }),
  gu: sampleUser('gu', '顾长河', {
    nickname: '老顾骑行记',
    mobile: '13800138005',
    gender: 1,
    birthday: '1971-06-30',
    bio: '一辆钢架车，环东屿第四十七圈',
    area: '东屿区',
    street: '灯塔街道',
    height: 172,
    weight: 68,
    likes: [3],
    followers: 108,
  }),
  yue: sampleUser('yue', '岳铮', {
    nickname: '阿岳教练',
    mobile: '13800138006',
    gender: 1,
    birthday: '1988-01-08',
    bio: '社会体育指导员，每周二四晚上在体育中心',
    area: '鹭洲区',
    street: '钟楼街道',
    height: 182,
    weight: 79,
    likes: [7, 4],
    followers: 120,
  }),
  zhou: sampleUser('zhou', '周江平', {
    nickname: '江边老周',
    mobile: '13800138007',
    gender: 1,
    birthday: '1958-11-26',
    bio: '退休以后，一天一万步',
    area: '鹭洲区',
    street: '南浦街道',
    height: 170,
    weight: 65,
    likes: [2, 9],
    followers: 60,
  }),
  lu: sampleUser('lu', '陆晓', {
    nickname: '小鹿早睡早起每天跑五公里',
    mobile: '13800138008',
    gender: 2,
    birthday: '2001-08-09',
    bio: '十点睡觉，六点游泳',
    area: '松陵区',
    street: '松风街道',
    height: 165,
    weight: 52,
    likes: [5, 7],
    followers: 48,
  }),
  ke: sampleUser('ke', '柯大力', {
    nickname: '大可爱打球',
    mobile: '13800138009',
    gender: 1,
    birthday: '1999-12-01',
    bio: '缺人喊我，篮下我占',
    area: '云浦县',
    street: '云浦镇',
    height: 188,
    weight: 88,
    likes: [4],
    followers: 72,
  }),
  mu: sampleUser('mu', '苏木', {
    nickname: '苏木',
    mobile: '13800138010',
    gender: 2,
    birthday: '1990-03-20',
    bio: '志愿者，负责十五公里处的水和鼓掌',
    area: '澄溪市',
    street: '澄湖街道',
    height: 167,
    weight: 57,
    likes: [6, 2],
    followers: 60,
  }),
  he: sampleUser('he', '何远', {
    nickname: '何教练',
    mobile: '13800138011',
    gender: 1,
    birthday: '1985-07-14',
    bio: '羽毛球一级指导员，先把步子走对',
    area: '松陵区',
    street: '学府街道',
    height: 176,
    weight: 72,
    likes: [6, 7],
    followers: 120,
  }),
}

const HABITS =
  '早起的 夜跑的 慢慢跑的 爱游泳的 骑车的 江边的 山脚下的 不熬夜的 爱吃面的 周末的 刚学跑的 三公里的 打太极的'.split(
    ' ',
  )
const NAMES = '小林 阿青 老唐 豆豆 阿木 栗子 麦子 石头 小舟 橘子 阿南 团子'.split(' ')

/** More sample users. They follow, like and comment, so that lists are as long as in a real city. */
export const extraSampleUsers = Array.from({ length: HABITS.length * NAMES.length }, (_, at) =>
  newPerson({
    nickname: HABITS[at % HABITS.length]! + NAMES[at % NAMES.length]!,
    avatar: `/uploads/avatar-${at + 1}.png`,
    gender: (at % 2) + 1,
    province: PROVINCE,
    city: CITY,
    area: districts[at % districts.length]!.name,
  }),
)

export const people: Person[] = [...Object.values(sampleUsers), ...extraSampleUsers]

export const personOf = (id?: number | string) => people.find(person => person.id === Number(id))

/**
 * The name on a person's identity card. People who have only a passport have entered theirs in the form for entrants.
 */
export function realNameOf(id: number) {
  const { identity, entrant, nickname = '已注销' } = personOf(id) ?? {}
  return identity?.realname ?? entrant?.name ?? nickname
}

export function addPerson(known: Partial<Person>) {
  const person = newPerson(known)
  people.push(person)
  return person
}

export const personByMobile = (mobile: string) => people.find(person => mobile && person.mobile === mobile)
export const personByEmail = (email: string) => people.find(person => email && person.email === email)

/** Whether a person wants notices of this kind. */
export function wantsNotice(person: number, kind: NoticeKind) {
  const muted = personOf(person)?.muted ?? []
  return !muted.includes(kind) && !muted.includes('isglobal')
}
