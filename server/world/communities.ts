import { refuse } from '../refusal'
import type { Point } from '../map/ground'
import { dayOf, inDays, next } from './dates'
import { effortsOf, sumOf } from './efforts'
import { notify, noticesOf, type JoinRequest } from './notices'
import { personOf, residents } from './people'

/** 2 leads, 1 stands in, 0 takes part. */
export type Role = 0 | 1 | 2

export interface Member {
  id: number
  person: number
  role: Role
}

export interface Meeting {
  id: number
  title: string
  cover: string
  sport: string
  start: Date
  end: Date
  signUpUntil: Date
  place: string
  at: Point
  /** In the organiser's words. */
  price: string
  remark: string
  images: string[]
  organiser: number
  people: number[]
}

export interface Community {
  id: number
  title: string
  remark: string
  sports: string[]
  members: Member[]
  /** Whoever wants to join gives a reason, and is let in by those who lead. */
  asksFirst: boolean
  founded: string
  /** How often they met this year. */
  meetings: number
  planned: Meeting[]
  district: string
  address: string
  at: Point
  photo: string
}

const { zhe, man, ye, yuan, gu, yue, zhou, lu, ke, mu, he, qing } = residents

let lastId = 0

/** Whoever comes first leads, the second stands in. */
const people = (...all: { id: number }[]): Member[] =>
  all.map(({ id }, at) => ({ id: ++lastId, person: id, role: at === 0 ? 2 : at === 1 ? 1 : 0 }))

const meeting = (known: Omit<Meeting, 'id' | 'images' | 'signUpUntil' | 'price'> & Partial<Meeting>): Meeting => ({
  images: [],
  price: '免费',
  signUpUntil: known.start,
  ...known,
  id: ++lastId,
})

/** Who does sport together. */
export const communities: Community[] = [
  {
    id: 1,
    title: '早八跑团',
    remark: '每天六点四十，望潮桥南集合，八点前散。',
    sports: ['跑步'],
    members: people(zhe, man, qing, lu, zhou),
    asksFirst: false,
    founded: '2023-03-01',
    meetings: 312,
    planned: [
      meeting({
        title: '半马前最后一次慢跑',
        cover: 'river-dawn-jog-zhe-man-2',
        sport: '跑步',
        start: inDays(1, '6:40'),
        end: inDays(1, '7:50'),
        place: '望潮桥南',
        at: [-30, -260],
        remark: '五公里，能说话的速度。跑完一起吃面。',
        organiser: zhe.id,
        people: [zhe.id, man.id, qing.id],
      }),
    ],
    district: '鹭洲区',
    address: '鹭洲区望潮大道2号',
    at: [0, -200],
    photo: 'river-dawn-jog-zhe-man-2',
  },
  {
    id: 2,
    title: '栖云山野',
    remark: '周末上山，带走自己的垃圾和别人的一点。',
    sports: ['徒步', '跑步'],
    members: people(qing, ye, mu, zhou),
    asksFirst: true,
    founded: '2024-04-05',
    meetings: 48,
    planned: [
      meeting({
        title: '北坡捡垃圾徒步',
        cover: 'hills-spring-walk-ye-mu-8',
        sport: '徒步',
        start: next(6, '8:30'),
        end: next(6, '11:30'),
        place: '栖云山步道驿站',
        at: [-3300, -3250],
        remark: '手套和袋子我带，水自己带。',
        organiser: ye.id,
        people: [ye.id, mu.id],
      }),
    ],
    district: '栖云区',
    address: '栖云区栖云路200号',
    at: [-3300, -3250],
    photo: 'hills-spring-walk-ye-mu-8',
  },
  {
    id: 3,
    title: '东屿单车',
    remark: '不比快慢，比谁回来得早一点吃面。',
    sports: ['骑行'],
    members: people(gu, ke, zhe),
    asksFirst: false,
    founded: '2022-09-18',
    meetings: 96,
    planned: [],
    district: '东屿区',
    address: '东屿区灯塔路1号',
    at: [12900, 1650],
    photo: 'road-dusk-ride-gu-4',
  },
  {
    id: 4,
    title: '篮下见',
    remark: '每周六下午，鹭洲体育中心二号场。',
    sports: ['篮球'],
    members: people(ke, yue, he),
    asksFirst: true,
    founded: '2023-07-08',
    meetings: 51,
    planned: [],
    district: '鹭洲区',
    address: '鹭洲区体育路88号',
    at: [2080, -1340],
    photo: 'court-day-shoot-ke-4',
  },
  {
    id: 5,
    title: '一分钟跳绳',
    remark: '从十个开始，没有人会笑。',
    sports: ['跳绳', '健身'],
    members: people(yuan, lu, man, yue),
    asksFirst: false,
    founded: '2024-01-15',
    meetings: 103,
    planned: [],
    district: '松陵区',
    address: '松陵区钟楼路60号',
    at: [-1300, 2900],
    photo: 'room-dawn-jump-yuan-5',
  },
]

export const communityOf = (id: number) => communities.find(community => community.id === id) ?? refuse('社群不存在')
export const communitiesOf = (person: number) => communities.filter(community => memberOf(community, person))
export const memberOf = ({ members }: Community, person: number) => members.find(member => member.person === person)

const needRole = (community: Community, person: number, role: Role) => {
  if ((memberOf(community, person)?.role ?? -1) < role) refuse('您没有权限')
}

type Founded = Pick<Community, 'title' | 'remark' | 'sports' | 'district' | 'address' | 'at' | 'photo'>

export function found(person: number, known: Founded) {
  if (communities.some(({ title }) => title === known.title)) refuse('该社群名称已存在')
  const community: Community = {
    ...known,
    id: communities.length + 1,
    members: people({ id: person }),
    asksFirst: false,
    founded: dayOf(new Date()),
    meetings: 0,
    planned: [],
  }
  communities.push(community)
  return community
}

/** Lets somebody in, or asks those who lead by a notice. Answers whether they are in. */
export function join(community: Community, person: number, reason = '') {
  if (memberOf(community, person)) refuse('您已加入该社群')
  if (!community.asksFirst) return enter(community, person)
  const leaders = community.members.filter(({ role }) => role > 0)
  const isAsked = leaders.some(leader =>
    noticesOf(leader.person).some(
      ({ request }) => request?.state === 'open' && request.person === person && request.community === community.id,
    ),
  )
  if (isAsked) refuse('申请已提交，请等待审核')
  const request: JoinRequest = { community: community.id, person, reason, state: 'open' }
  const title = `${personOf(person)?.nickname ?? ''}申请加入${community.title}`
  for (const leader of leaders) notify(leader.person, { from: person, title, content: reason, request })
  return false
}

function enter({ members }: Community, person: number) {
  members.push({ id: ++lastId, person, role: 0 })
  return true
}

export function decide(person: number, notice: number, isWelcome: boolean) {
  const { request } = noticesOf(person).find(({ id }) => id === notice) ?? refuse('申请不存在')
  if (request?.state !== 'open') refuse('该申请已处理')
  const community = communityOf(request.community)
  needRole(community, person, 1)
  request.state = isWelcome ? 'accepted' : 'refused'
  if (isWelcome && !memberOf(community, request.person)) enter(community, request.person)
  const title = isWelcome ? `你已加入${community.title}` : `${community.title}没有通过你的申请`
  notify(request.person, { title, content: `<p>${title}。</p>` })
}

export function leave(community: Community, person: number) {
  const member = memberOf(community, person) ?? refuse('您不是该社群成员')
  if (member.role === 2) refuse('请先转让会长')
  community.members.splice(community.members.indexOf(member), 1)
}

/** By the membership's id: a vice-president sends members away, the president also names who stands in. */
export function manage(community: Community, person: number, id: number, change: 'raise' | 'lower' | 'expel') {
  const member = community.members.find(member => member.id === id) ?? refuse('成员不存在')
  needRole(community, person, change === 'expel' && member.role === 0 ? 1 : 2)
  if (member.role === 2) refuse('不能操作会长')
  if (change === 'expel') community.members.splice(community.members.indexOf(member), 1)
  else member.role = change === 'raise' ? 1 : 0
}

export function handOver(community: Community, person: number, id: number) {
  needRole(community, person, 2)
  const next = community.members.find(member => member.id === id) ?? refuse('成员不存在')
  memberOf(community, person)!.role = 0
  next.role = 2
}

export const meetingOf = (id: number) => {
  for (const community of communities) {
    const meeting = community.planned.find(meeting => meeting.id === id)
    if (meeting) return { community, meeting }
  }
  return refuse('活动不存在')
}

export function plan(community: Community, person: number, known: Omit<Meeting, 'id' | 'organiser' | 'people'>) {
  needRole(community, person, 2)
  const planned = meeting({ ...known, organiser: person, people: [person] })
  community.planned.push(planned)
  return planned
}

export function takePart(person: number, id: number) {
  const { community, meeting } = meetingOf(id)
  if (!memberOf(community, person)) refuse('请先加入社群')
  if (meeting.signUpUntil <= new Date()) refuse('报名已截止')
  if (meeting.people.includes(person)) refuse('您已报名')
  meeting.people.push(person)
}

/** What the members have burnt together since then, and how many of them did anything. */
export function vigourOf({ members }: Community, days = 0) {
  const since = inDays(-days).getTime()
  const sums = members.map(({ person }) => sumOf(effortsOf(person, since)).kcal)
  return { kcal: sums.reduce((sum, kcal) => sum + kcal, 0), active: sums.filter(Boolean).length }
}

join(communities[1]!, man.id, '周末想换换山路，听说你们会捡垃圾。')
