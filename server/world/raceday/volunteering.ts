import { refuse } from '../../refusal'
import { dayOf, inDays, minutesAfter } from '../dates'
import { helpers, type Helper } from '../events/entries'
import { eventOf, events, stateOfEvent, type CityEvent } from '../events/events'
import { post } from '../people/points'
import { residents } from '../people/people'

/** What a day as a volunteer is worth. */
const POINTS = 60

const taken = (person: number) => helpers.filter(helper => helper.person === person && helper.state === 'taken')
const isOver = ({ event }: Helper) => stateOfEvent(event) === 'over'

/** So many days after an event its helpers may still claim their way home. */
const CLAIMS = 21

/** Where somebody still helps, the next event first, and where they have helped of late. */
export const eventsToHelp = (person: number) =>
  taken(person)
    .filter(({ event }) => minutesAfter(event.end, CLAIMS * 24 * 60) > new Date())
    .sort((a, b) => Number(isOver(a)) - Number(isOver(b)) || Number(a.event.start) - Number(b.event.start))
    .map(({ event }) => event)

/** Where somebody has helped, the latest first. */
export const service = (person: number) =>
  taken(person)
    .filter(isOver)
    .sort((a, b) => Number(b.event.start) - Number(a.event.start))

const claimed = new Set<Helper>()
export const hasClaimed = (helper: Helper) => claimed.has(helper)

const helpedAt = (person: number, event: number) =>
  service(person).find(helper => helper.event.id === event) ?? refuse('没有找到这次服务')

export function claimPoints(person: number, event: number) {
  const helper = helpedAt(person, event)
  if (claimed.has(helper)) refuse('这场赛事的积分已经领取过了')
  claimed.add(helper)
  post(person, 'points', POINTS, `志愿服务：${helper.event.title}`)
  return POINTS
}

/** Who has a certificate: it is drawn when they first ask for it. */
const drawn = new Set<Helper>()
export const isDrawn = (helper: Helper) => drawn.has(helper)
export function drawServiceCertificate(person: number, event: number) {
  const helper = helpedAt(person, event)
  drawn.add(helper)
  return helper
}

/** What an assessment found. */
export interface Grade {
  person: number
  event: CityEvent
  title: string
  score: number
  time: Date
}
const grades: Grade[] = []
export const PASS_MARK = 60

export const gradesAt = (person: number, event: CityEvent) =>
  grades.filter(grade => grade.person === person && grade.event === event).reverse()

export const grade = (known: Omit<Grade, 'time'> & { time?: Date }) => void grades.push({ time: new Date(), ...known })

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
const subsidies: Subsidy[] = []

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

const { qing, mu, ye } = residents
const halfMarathon = eventOf(1)

/** They have helped before. */
for (const { id } of [qing, mu, ye])
  for (const [at, event] of events.filter(({ id }) => [17, 19].includes(id)).entries()) {
    const helper: Helper = { id: 1000 + helpers.length, event, person: id, position: 1, state: 'taken' }
    helpers.push(helper)
    if (!at) continue
    claimed.add(helper)
    drawn.add(helper)
  }

for (const { id: person } of [qing, mu]) {
  const known = { event: halfMarathon, person }
  grade({ ...known, title: '志愿者通用知识', score: 52, time: inDays(-6, '20:14') })
  grade({ ...known, title: '志愿者通用知识', score: 88, time: inDays(-6, '20:31') })
  const sent = { ...known, day: dayOf(inDays(-4)), voucher: '', time: inDays(-4, '18:20') }
  claimSubsidy({ ...sent, kind: 2, yuan: 28, reason: '岗前演练当天的午餐', state: 'granted' })
  claimSubsidy({ ...sent, kind: 3, yuan: 260, reason: '买了一双新跑鞋', state: 'refused' })
  claimSubsidy({ ...sent, kind: 1, yuan: 12, reason: '去望潮桥试岗，往返地铁', time: inDays(-1, '21:05') })
}
