import { placeOf, type Place } from '../../map/ground'
import { refuse } from '../../refusal'
import { minutesAfter } from '../dates'
import { recordsOfPeople } from '../records'
import { entriesOf } from '../events/entries'
import { eventOf, type CityEvent } from '../events/events'
import { photoUrl } from '../../api'
import { sampleUsers } from '../people/people'
import { staffClasses } from './staff'
import { callForHelp } from './tasks'

export const violationKinds = ['抄近道', '未佩戴号码布', '替跑', '推挤其他选手', '接受违规补给', '乱扔垃圾'].map(
  (title, at) => ({ id: at + 1, title }),
)

/**
 * Value of `as` if a runner reports a violation. For staff, `as` is the number of their class, such as 2 for referees.
 */
export const AS_RUNNER = 3

/** States of a reported violation. Endpoints use the index as the number of the state. */
export const violationStates = ['待仲裁', '仲裁通过', '仲裁驳回', '判罚通过', '判罚驳回']

/** What a runner did against the rules, and what became of the report. */
export interface Violation {
  id: number
  event: CityEvent
  /** Id of the user who reports the violation. */
  person: number
  as: number
  /** Bib number of the reported runner. */
  number: string
  kind: number
  text: string
  images: string[]
  video: string
  place?: Place
  time: Date
  state: number
  arbitration: string
  penalty: string
}

export type NewViolation = Pick<
  Violation,
  'event' | 'person' | 'as' | 'number' | 'kind' | 'text' | 'images' | 'video'
> &
  Partial<Violation>

export interface Emergency {
  id: number
  event: CityEvent
  person: number
  level: string
  help: number
  text: string
  images: string[]
  video: string
  place?: Place
  address: string
  time: Date
}

const violations = recordsOfPeople<Violation>({ outliveAccount: true })
export const emergencies = recordsOfPeople<Emergency>({ outliveAccount: true })

/** The reports of violations at an event, the newest first. */
export const violationsAt = (event: CityEvent) => violations.filter(report => report.event === event).reverse()

export const violationOf = (id?: string) => violations.find(report => report.id === Number(id)) ?? refuse('举报不存在')

/** If the same person sends the same report within this time, it is a retry: the reply got lost. */
const RETRY_MINUTES = 10
const isRecent = ({ time }: { time: Date }) => minutesAfter(time, RETRY_MINUTES) > new Date()

export function reportViolation(known: NewViolation) {
  const { event, person, number, kind, text } = known
  if (!number || !text) refuse('请填写选手号码和违规详情')
  if (!violationKinds.some(({ id }) => id === kind)) refuse('请选择举报类型')
  const same = violationsAt(event).find(
    report =>
      report.person === person &&
      report.number === number &&
      report.kind === kind &&
      report.text === text &&
      isRecent(report),
  )
  if (same) return same
  const report: Violation = {
    id: violations.length + 1,
    time: new Date(),
    state: 0,
    arbitration: '',
    penalty: '',
    ...known,
  }
  violations.push(report)
  return report
}

/** Stores a referee's decision about a report. A second decision is refused. */
export function arbitrate(report: Violation, isAgreed: boolean, reason = '') {
  if (report.state !== 0) refuse('这条举报已经仲裁过了')
  Object.assign(report, { state: isAgreed ? 1 : 2, arbitration: reason })
}

/** If `help` is at least this, the report of an emergency also calls a doctor. */
const MIN_DOCTOR_HELP = 3

const plainText = (text: string) => text.replace(/（[^（）]*）$/, '')

export function reportEmergency(known: Omit<Emergency, 'id' | 'time'>) {
  const { event, person, text, help, place, address } = known
  // If the app sends a report late, or again with more files, it adds a remark in brackets. So texts are compared
  // without it.
  const same = emergencies.find(
    report => report.person === person && plainText(text) === plainText(report.text) && isRecent(report),
  )
  if (same) return Object.assign(same, { images: known.images.concat(same.images), video: known.video || same.video })
  const report = { ...known, id: emergencies.length + 1, time: new Date() }
  emergencies.push(report)
  if (help >= MIN_DOCTOR_HELP && place) callForHelp(event, person, place, address, text)
  return report
}

const { yue, zhe, man, ke } = sampleUsers
const today = eventOf(6)
const sample = { event: today, images: [photoUrl('river-dusk-run-man-gu-3')], video: '', place: placeOf([1500, 900]) }
const numberOf = (person: number) => entriesOf(person).find(({ event }) => event === today)?.number ?? 'A1024'

const samples: Omit<NewViolation, keyof typeof sample>[] = [
  {
    person: yue.id,
    as: staffClasses.marshal,
    number: 'A1188',
    kind: 2,
    text: '全程没有佩戴号码布，提醒后仍未佩戴。',
    state: 4,
    arbitration: '情况属实。',
    penalty: '选手在下一补给站已补戴，不予处罚。',
  },
  {
    person: yue.id,
    as: staffClasses.marshal,
    number: 'A1207',
    kind: 3,
    text: '号码布照片与本人不符。',
    state: 3,
    arbitration: '核对了检录照片，确认替跑。',
    penalty: '取消成绩，一年内不得报名。',
  },
  {
    person: man.id,
    as: AS_RUNNER,
    number: 'A1142',
    kind: 4,
    text: '在补给站前推开了旁边的选手。',
    state: 2,
    arbitration: '录像显示是避让，没有推人。',
  },
  {
    person: ke.id,
    as: staffClasses.referee,
    number: 'A1169',
    kind: 5,
    text: '赛道外有人骑车陪跑并递水。',
    state: 1,
    arbitration: '情况属实，已提交判罚。',
  },
  { person: zhe.id, as: AS_RUNNER, number: 'A1131', kind: 1, text: '在海棠桥前从草坪穿过，少跑了一个折返。' },
  { person: yue.id, as: staffClasses.marshal, number: numberOf(man.id), kind: 6, text: '把能量胶包装扔在了绿道上。' },
]
samples.forEach((known, at) =>
  reportViolation({ ...sample, ...known, time: minutesAfter(new Date(), (at - samples.length) * 17) }),
)
