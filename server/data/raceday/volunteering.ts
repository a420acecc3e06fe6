import { refuse } from '../../refusal'
import { dayOf, inDays, minutesAfter } from '../dates'
import { recordsOfPeople } from '../records'
import { signedUpVolunteers, type Volunteer } from '../events/entries'
import { eventOf, events, stateOfEvent, type CityEvent } from '../events/events'
import { addTransaction } from '../people/points'
import { sampleUsers } from '../people/people'

const POINTS_PER_EVENT = 60

const servicesOf = (person: number) =>
  signedUpVolunteers.filter(volunteer => volunteer.person === person && volunteer.state === 'taken')
const isOver = ({ event }: Volunteer) => stateOfEvent(event) === 'over'

const CLAIM_DAYS = 21

/** The events that a volunteer helps at, the next one first, and then those for which they can still claim expenses. */
export const eventsToHelp = (person: number) =>
  servicesOf(person)
    .filter(({ event }) => minutesAfter(event.end, CLAIM_DAYS * 24 * 60) > new Date())
    .sort((a, b) => Number(isOver(a)) - Number(isOver(b)) || Number(a.event.start) - Number(b.event.start))
    .map(({ event }) => event)

/** Where a volunteer has helped, the latest first. */
export const pastServices = (person: number) =>
  servicesOf(person)
    .filter(isOver)
    .sort((a, b) => Number(b.event.start) - Number(a.event.start))

const volunteersWithPoints = new Set<Volunteer>()
export const hasClaimed = (volunteer: Volunteer) => volunteersWithPoints.has(volunteer)

const helpedAt = (person: number, event: number) =>
  pastServices(person).find(volunteer => volunteer.event.id === event) ?? refuse('没有找到这次服务')

export function claimPoints(person: number, event: number) {
  const volunteer = helpedAt(person, event)
  if (volunteersWithPoints.has(volunteer)) refuse('这场赛事的积分已经领取过了')
  volunteersWithPoints.add(volunteer)
  addTransaction(person, 'points', POINTS_PER_EVENT, `志愿服务：${volunteer.event.title}`)
  return POINTS_PER_EVENT
}

/** Volunteers whose certificate has been issued. That happens when they first ask for it. */
const volunteersWithCertificate = new Set<Volunteer>()
export const isVolunteerCertificateIssued = (volunteer: Volunteer) => volunteersWithCertificate.has(volunteer)
export function issueVolunteerCertificate(person: number, event: number) {
  const volunteer = helpedAt(person, event)
  volunteersWithCertificate.add(volunteer)
  return volunteer
}

/** The score of a test that staff or volunteers of a race have taken. */
export interface TestScore {
  person: number
  event: CityEvent
  title: string
  score: number
  time: Date
}
const testScores = recordsOfPeople<TestScore>()
export const PASS_MARK = 60

export const testScoresAt = (person: number, event: CityEvent) =>
  testScores.filter(score => score.person === person && score.event === event).reverse()

export const addTestScore = (known: Omit<TestScore, 'time'> & { time?: Date }) =>
  void testScores.push({ time: new Date(), ...known })

/** Expenses that a volunteer has had. */
export interface Subsidy {
  id: number
  event: CityEvent
  person: number
  day: string
  kind: number
  yuan: number
  voucher: string
  reason: string
  time: Date
  state: 'asked' | 'granted' | 'refused' | 'revoked'
}
export const subsidyKinds = ['交通费', '餐费', '其他']
const subsidies = recordsOfPeople<Subsidy>({ outliveAccount: true })

export const subsidiesAt = (person: number, event: CityEvent) =>
  subsidies.filter(subsidy => subsidy.person === person && subsidy.event === event).reverse()

export function claimSubsidy(known: Omit<Subsidy, 'id' | 'time' | 'state'> & Partial<Subsidy>) {
  if (!known.day) refuse('请选择发生日期')
  if (!(known.yuan > 0)) refuse('请输入正确的金额')
  if (!subsidyKinds[known.kind - 1]) refuse('请选择补贴类型')
  subsidies.push({ id: subsidies.length + 1, time: new Date(), state: 'asked', ...known })
}

export function revokeSubsidy(person: number, id: number) {
  const subsidy = subsidies.find(subsidy => subsidy.id === id && subsidy.person === person) ?? refuse('申请不存在')
  if (subsidy.state !== 'asked') refuse('申请已经处理，不能撤回')
  subsidy.state = 'revoked'
}

const { qing, mu, ye } = sampleUsers
const halfMarathon = eventOf(1)

/** The sample volunteers have helped at two earlier events. */
for (const { id } of [qing, mu, ye])
  for (const [at, event] of events.filter(({ id }) => [17, 19].includes(id)).entries()) {
    const volunteer: Volunteer = {
      id: 1000 + signedUpVolunteers.length,
      event,
      person: id,
      position: 1,
      state: 'taken',
    }
    signedUpVolunteers.push(volunteer)
    if (!at) continue
    volunteersWithPoints.add(volunteer)
    volunteersWithCertificate.add(volunteer)
  }

for (const { id: person } of [qing, mu]) {
  const known = { event: halfMarathon, person }
  addTestScore({ ...known, title: '志愿者通用知识', score: 52, time: inDays(-6, '20:14') })
  addTestScore({ ...known, title: '志愿者通用知识', score: 88, time: inDays(-6, '20:31') })
  const sent = { ...known, day: dayOf(inDays(-4)), voucher: '', time: inDays(-4, '18:20') }
  claimSubsidy({ ...sent, kind: 2, yuan: 28, reason: '岗前演练当天的午餐', state: 'granted' })
  claimSubsidy({ ...sent, kind: 3, yuan: 260, reason: '买了一双新跑鞋', state: 'refused' })
  claimSubsidy({ ...sent, kind: 1, yuan: 12, reason: '去望潮桥试岗，往返地铁', time: inDays(-1, '21:05') })
}
