import { photoUrl } from '../../api'
import { refuse } from '../../refusal'
import type { Point } from '../../map/ground'
import { CITY, PROVINCE } from '../city'
import { dayOf, inDays, nextWeekday, timeText, PAST_WEEK_DAYS } from '../dates'
import { effortsOf, sumOf } from '../training/efforts'
import { notify, noticesOf, type JoinRequest } from './notices'
import { extraSampleUsers, personOf, sampleUsers } from './people'

/** 2 is the president, 1 a vice-president, 0 an ordinary member. */
export type Role = 0 | 1 | 2

export interface Member {
  id: number
  person: number
  role: Role
}

export interface CommunityMeeting {
  id: number
  title: string
  /** Path of the cover in the image store. `images` holds such paths, too. */
  cover: string
  sport: string
  start: Date
  end: Date
  signUpUntil: Date
  place: string
  at: Point
  /** Free text by the organiser. */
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
  /** Whether the president or a vice-president decides who may join. */
  asksFirst: boolean
  founded: string
  /** How many meetings the community has held this year. */
  meetings: number
  planned: CommunityMeeting[]
  district: string
  address: string
  at: Point
  photo: string
}

const { zhe, man, ye, yuan, gu, yue, zhou, lu, ke, mu, he, qing } = sampleUsers

let lastId = 0

/** Makes the first person the president, the second a vice-president, and all others ordinary members. */
const membersFrom = (...all: { id: number }[]): Member[] =>
  all.map(({ id }, at) => ({ id: ++lastId, person: id, role: at === 0 ? 2 : at === 1 ? 1 : 0 }))

const meeting = (
  known: Omit<CommunityMeeting, 'id' | 'signUpUntil' | 'price'> & Partial<CommunityMeeting>,
): CommunityMeeting => ({
  price: '免费',
  signUpUntil: known.start,
  ...known,
  id: ++lastId,
})

/** A sample community. Its members are the named sample users, and `others` of the extra ones. */
const sampleCommunity = (
  title: string,
  remark: string,
  sports: string,
  [district, street, at]: [district: string, street: string, at: Point],
  members: { id: number }[],
  others: number,
  more: Pick<Community, 'photo' | 'founded' | 'meetings'> & Partial<Community>,
): Omit<Community, 'id'> => ({
  title,
  remark,
  sports: sports.split(' '),
  members: membersFrom(...members, ...extraSampleUsers.slice(title.charCodeAt(0) % 30).slice(0, others)),
  asksFirst: false,
  planned: [],
  district,
  address: PROVINCE + CITY + district + street,
  at,
  ...more,
  photo: photoUrl(more.photo),
})

export const communities: Community[] = [
  sampleCommunity(
    '早八跑团',
    '每天六点四十，望潮桥南集合，八点前散。',
    '跑步 健身',
    ['鹭洲区', '望潮大道2号', [0, -200]],
    [zhe, man, qing, lu, zhou],
    121,
    {
      founded: '2024-03-16',
      meetings: 312,
      photo: 'river-dawn-jog-zhe-man-2',
      planned: [
        meeting({
          title: '江边晨跑八公里',
          cover: photoUrl('river-dawn-jog-zhe-man-6'),
          sport: '跑步',
          start: inDays(1, '6:40'),
          end: inDays(1, '7:50'),
          place: '望潮桥南广场',
          at: [-30, -260],
          remark: '八公里，能说话的速度。跑完一起吃面。',
          images: [photoUrl('river-dawn-jog-zhe-man-3'), photoUrl('river-dawn-stretch-lu-5')],
          organiser: zhe.id,
          people: [zhe, man, ...extraSampleUsers.slice(20, 36)].map(({ id }) => id),
        }),
        meeting({
          title: '迎新年夜跑',
          cover: photoUrl('road-night-run-man-lu-4'),
          sport: '跑步',
          start: inDays(5, '20:00'),
          end: inDays(6, '0:30'),
          place: '鸢江北岸绿道',
          at: [1450, 980],
          price: '20-30元',
          remark: '沿江慢跑，十二点在望潮桥上看灯。',
          images: [photoUrl('river-night-run-zhe-gu-7'), photoUrl('road-night-jog-man-8'), photoUrl('river-night-9')],
          organiser: zhe.id,
          people: [zhe, qing, zhou, ...extraSampleUsers.slice(40, 79)].map(({ id }) => id),
        }),
      ],
    },
  ),
  sampleCommunity(
    '栖云山野',
    '周末上山，带走自己的垃圾和别人的一点。',
    '徒步 跑步',
    ['栖云区', '栖云路200号', [-3300, -3250]],
    [qing, ye, mu, zhou],
    64,
    {
      asksFirst: true,
      founded: '2024-04-05',
      meetings: 48,
      photo: 'hills-spring-walk-ye-mu-8',
      planned: [
        meeting({
          title: '北坡捡垃圾徒步',
          cover: photoUrl('hills-spring-walk-ye-mu-8'),
          sport: '徒步',
          start: nextWeekday(6, '8:30'),
          end: nextWeekday(6, '11:30'),
          place: '栖云山步道驿站',
          at: [-3300, -3250],
          remark: '手套和袋子我带，水自己带。',
          images: [photoUrl('hills-day-walk-mu-4')],
          organiser: qing.id,
          people: [qing, ye, mu, ...extraSampleUsers.slice(5, 14)].map(({ id }) => id),
        }),
      ],
    },
  ),
  sampleCommunity(
    '东屿单车',
    '不比快慢，比谁回来得早一点吃面。',
    '骑行',
    ['东屿区', '灯塔路1号', [12900, 1650]],
    [gu, ke, zhe],
    37,
    { founded: '2022-09-18', meetings: 96, photo: 'road-dusk-ride-gu-4' },
  ),
  sampleCommunity(
    '篮下见',
    '每周六下午，鹭洲体育中心二号场。',
    '篮球',
    ['鹭洲区', '体育路88号', [2080, -1340]],
    [ke, yue, he],
    22,
    { asksFirst: true, founded: '2023-07-08', meetings: 51, photo: 'court-day-shoot-ke-4' },
  ),
  sampleCommunity(
    '一分钟跳绳',
    '从十个开始，没有人会笑。',
    '跳绳 健身',
    ['松陵区', '钟楼路60号', [-1300, 2900]],
    [yuan, lu, man, yue],
    45,
    { founded: '2024-01-15', meetings: 103, photo: 'room-dawn-skip-yuan-5' },
  ),
  sampleCommunity(
    '澄湖夜走',
    '晚饭后绕湖一圈，七公里，走得动就聊得动。',
    '徒步 太极 健身 跑步',
    ['鹭洲区', '海棠路31号', [3650, 3850]],
    [zhou, qing, ye],
    88,
    { asksFirst: true, founded: '2021-05-20', meetings: 240, photo: 'river-dusk-walk-zhou-3' },
  ),
  sampleCommunity('清波泳队', '六点下水，七点半上班。', '游泳', ['鹭洲区', '清波街18号', [-130, -820]], [lu, he], 19, {
    founded: '2023-11-01',
    meetings: 130,
    photo: 'pool-dawn-stretch-lu-2',
  }),
  sampleCommunity(
    '羽你同行',
    '双打随缘，输了的买水。',
    '羽毛球',
    ['松陵区', '学府路12号', [-2860, 2960]],
    [he, mu, yue],
    33,
    {
      founded: '2022-03-12',
      meetings: 88,
      photo: 'court-day-smash-he-3',
    },
  ),
  sampleCommunity(
    '云浦早操',
    '稻田边上，一套八段锦，一碗豆浆。',
    '太极 健身',
    ['云浦县', '云浦镇稻香路5号', [-200, -10500]],
    [ke, zhou],
    26,
    { founded: '2020-10-01', meetings: 305, photo: 'hills-dawn-taichi-zhou-6' },
  ),
  sampleCommunity(
    '澄溪夜跑',
    '路灯亮了就出发，一个人也算一次。',
    '跑步',
    ['澄溪市', '澄湖街道柳泉路9号', [-14000, 2800]],
    [mu, zhe],
    41,
    { founded: '2023-02-14', meetings: 77, photo: 'road-night-run-mu-5' },
  ),
  sampleCommunity(
    '午休瑜伽',
    '四十分钟，一张垫子，不用换衣服。',
    '瑜伽 健身',
    ['鹭洲区', '文津路66号', [1450, 2600]],
    [man, yuan, lu],
    52,
    { founded: '2024-06-03', meetings: 64, photo: 'room-day-yoga-man-4' },
  ),
  sampleCommunity(
    '南浦野球',
    '人齐就开踢，不齐就颠球。',
    '足球',
    ['鹭洲区', '南浦路40号', [1750, -2900]],
    [yue, gu],
    18,
    {
      asksFirst: true,
      founded: '2022-12-18',
      meetings: 39,
      photo: 'track-dusk-kick-yue-3',
    },
  ),
].map((community, at) => ({ ...community, id: at + 1 }))

export const communityOf = (id: number) => communities.find(community => community.id === id) ?? refuse('社群不存在')
export const communitiesOf = (person: number) => communities.filter(community => memberOf(community, person))
export const memberOf = ({ members }: Community, person: number) => members.find(member => member.person === person)

const needRole = (community: Community, person: number, role: Role) => {
  if ((memberOf(community, person)?.role ?? -1) < role) refuse('您没有权限')
}

type Described = Pick<Community, 'title' | 'remark' | 'district' | 'address' | 'at' | 'photo'>

function checkName(title: string, own?: Community) {
  if (!title.trim()) refuse('请填写社群名称')
  if (communities.some(other => other !== own && other.title === title)) refuse('该社群名称已存在')
}

export function createCommunity(person: number, known: Described & Pick<Community, 'sports'>) {
  checkName(known.title)
  const community: Community = {
    ...known,
    id: communities.length + 1,
    members: membersFrom({ id: person }),
    asksFirst: false,
    founded: dayOf(new Date()),
    meetings: 0,
    planned: [],
  }
  communities.push(community)
  return community
}

export function updateCommunity(community: Community, person: number, known: Described & Pick<Community, 'asksFirst'>) {
  needRole(community, person, 1)
  checkName(known.title, community)
  Object.assign(community, known)
}

const leadersOf = ({ members }: Community) => members.filter(({ role }) => role > 0)

/** Whether somebody has asked to join, and still waits for an answer. */
export const hasAsked = (community: Community, person: number) =>
  leadersOf(community)
    .flatMap(leader => noticesOf(leader.person))
    .some(({ request }) => request?.state === 'open' && request.person === person && request.community === community.id)

/**
 * Adds a member, or asks the president and the vice-presidents to decide. Returns whether the person is a member now.
 */
export function join(community: Community, person: number, reason = '') {
  if (memberOf(community, person)) refuse('您已加入该社群')
  if (!community.asksFirst || !community.members.length) return enter(community, person)
  if (hasAsked(community, person)) refuse('申请已提交，请等待审核')
  const request: JoinRequest = { community: community.id, person, reason, state: 'open' }
  const title = `${personOf(person)?.nickname ?? ''}申请加入${community.title}`
  for (const leader of leadersOf(community)) notify(leader.person, { from: person, title, content: reason, request })
  return false
}

/** Adds a member. If all others have left, the new one is the president. */
function enter({ members }: Community, person: number) {
  members.push({ id: ++lastId, person, role: members.length ? 0 : 2 })
  return true
}

export function answerJoinRequest(person: number, notice: number, isWelcome: boolean) {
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
  const isLast = community.members.length === 1
  if (member.role === 2 && !isLast) refuse('请先转让会长')
  removeMember(community, person)
  if (isLast) community.planned = []
}

/** Removes a person from a community, and from all meetings that it has planned. */
export function removeMember({ members, planned }: Community, person: number) {
  members.splice(0, Infinity, ...members.filter(member => member.person !== person))
  for (const meeting of planned) meeting.people = meeting.people.filter(guest => guest !== person)
}

/** Finds a member and their community. No two communities have members with the same id. */
function membershipOf(id: number) {
  for (const community of communities) {
    const member = community.members.find(member => member.id === id)
    if (member) return { community, member }
  }
  return refuse('成员不存在')
}

/**
 * Vice-presidents may expel ordinary members. The president may also expel vice-presidents, and appoint or dismiss
 * them.
 */
export function manageMember(person: number, id: number, change: 'raise' | 'lower' | 'expel') {
  const { community, member } = membershipOf(id)
  needRole(community, person, change === 'expel' && member.role === 0 ? 1 : 2)
  if (member.role === 2) refuse('不能操作会长')
  if (change === 'expel') removeMember(community, member.person)
  else member.role = change === 'raise' ? 1 : 0
}

export function handOver(person: number, id: number) {
  const { community, member } = membershipOf(id)
  needRole(community, person, 2)
  memberOf(community, person)!.role = 0
  appoint(community, member)
}

export function appoint({ title }: Community, member: Member) {
  member.role = 2
  notify(member.person, { title: `你已成为${title}的会长`, content: '<p>社群的设置、成员和活动现在由你管理。</p>' })
}

export const meetingOf = (id: number) => {
  for (const community of communities) {
    const meeting = community.planned.find(meeting => meeting.id === id)
    if (meeting) return { community, meeting }
  }
  return refuse('活动不存在')
}

type Planned = Omit<CommunityMeeting, 'id' | 'organiser' | 'people'>

const checkTimes = ({ start, end }: Planned) => start < end || refuse('结束时间不得小于开始时间')

export function planMeeting(community: Community, person: number, known: Planned) {
  needRole(community, person, 2)
  checkTimes(known)
  const planned = meeting({ ...known, organiser: person, people: [person] })
  community.planned.push(planned)
  return planned
}

export const isPresident = (community: Community, person: number) => memberOf(community, person)?.role === 2

/**
 * Finds a meeting that the person may change. The president may change all of them, also those of an earlier president.
 */
function ledMeetingOf(person: number, id: number) {
  const found = meetingOf(id)
  needRole(found.community, person, 2)
  return found
}

export function updateMeeting(person: number, id: number, known: Planned) {
  const { meeting } = ledMeetingOf(person, id)
  checkTimes(known)
  const appointment = ({ start, end, place }: Planned) => [timeText(start), timeText(end), place].join()
  const isMoved = appointment(meeting) !== appointment(known)
  Object.assign(meeting, known)
  if (isMoved) tellOthers(person, meeting, '有变动', `现在是 ${timeText(known.start)} 开始，地点见活动详情。`)
}

/** Notifies everybody who takes part, except for the person who made the change. */
function tellOthers(person: number, { title, people }: CommunityMeeting, news: string, details: string) {
  for (const guest of people)
    if (guest !== person) notify(guest, { title: `活动“${title}”${news}`, content: `<p>${details}</p>` })
}

export function callOff(person: number, id: number) {
  const { community, meeting } = ledMeetingOf(person, id)
  cancelMeeting(community, meeting, person)
}

export function cancelMeeting({ planned }: Community, meeting: CommunityMeeting, person: number) {
  planned.splice(planned.indexOf(meeting), 1)
  if (meeting.end > new Date())
    tellOthers(person, meeting, '已取消', `原定 ${timeText(meeting.start)} 开始，不用去了。`)
}

export function takePart(person: number, id: number) {
  const { community, meeting } = meetingOf(id)
  if (!memberOf(community, person)) refuse('请先加入社群')
  if (meeting.signUpUntil <= new Date()) refuse('报名已截止')
  if (meeting.people.includes(person)) refuse('您已报名')
  meeting.people.push(person)
}

/** Kilocalories that each member has burnt since `days` days ago, the most first. Members without any are left out. */
export function kcalByMember({ members }: Community, days = 0) {
  const since = inDays(-days).getTime()
  return members
    .map(({ person }) => ({ person, kcal: sumOf(effortsOf(person, since)).kcal }))
    .filter(({ kcal }) => kcal > 0)
    .sort((a, b) => b.kcal - a.kcal)
}

/** Communities with the kilocalories that their members have burnt this week, the most first. */
export const weeklyBoard = (among = communities) =>
  among
    .map(community => ({
      community,
      kcal: kcalByMember(community, PAST_WEEK_DAYS).reduce((sum, { kcal }) => sum + kcal, 0),
    }))
    .sort((a, b) => b.kcal - a.kcal)

// Adds a sample request to join. It may exist already, as notices survive a reload of this module during development.
if (!hasAsked(communities[1]!, man.id)) join(communities[1]!, man.id, '周末想换换山路，听说你们会捡垃圾。')
