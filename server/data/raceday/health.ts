import { photoUrl } from '../../api'
import { refuse } from '../../refusal'
import { dayOf, inDays, minutesAfter, timeText } from '../dates'
import { recordsOfPeople } from '../records'
import { sampleUsers } from '../people/people'

/** A test result or a vaccination record that a runner has handed in. It counts only after staff have checked it. */
interface HealthDocument {
  person: number
  kind: 'test' | 'vaccine'
  /** Address of the document's photo. */
  image: string
  /** Time of the test or the vaccination. */
  time: string
  /** The result of a test, or which dose it was. */
  text: string
  /** The name that was read from the photo; empty if it couldn't be read. */
  name: string
  /** When the document was handed in. */
  sent: Date
}

/** How long staff take to check a health document. */
const CHECK_MINUTES = 10
const healthDocuments = recordsOfPeople<HealthDocument>()

/** A person's health documents, the newest first. */
export const healthDocumentsOf = (person: number, kind?: HealthDocument['kind']) =>
  healthDocuments.filter(document => document.person === person && (!kind || document.kind === kind)).reverse()

/** A health document is refused if no name could be read from its photo. */
export const stateOfDocument = ({ sent, name }: HealthDocument): 'waiting' | 'agreed' | 'refused' =>
  minutesAfter(sent, CHECK_MINUTES) > new Date() ? 'waiting' : name ? 'agreed' : 'refused'

/** Stores a health document. The app may send it twice, so one with the same photo isn't stored again. */
export function addHealthDocument(document: Omit<HealthDocument, 'sent'> & { sent?: Date }) {
  if (!document.image || !document.time || (document.kind === 'vaccine' && !document.text)) refuse('信息不完整')
  if (!healthDocuments.some(({ person, image }) => person === document.person && image === document.image))
    healthDocuments.push({ sent: new Date(), ...document })
}

const latest = (person: number, kind: HealthDocument['kind']) =>
  healthDocumentsOf(person, kind).find(document => stateOfDocument(document) === 'agreed')

/** What a runner has reported about their health on one day. */
interface HealthReport {
  person: number
  /** 2026-12-19 */
  day: string
  temperature: string
  isAbnormal: boolean
  /** JSON, as the app sends it. */
  symptoms: string
  address: string
}

const healthReports = recordsOfPeople<HealthReport>()
export const healthReportOf = (person: number, day: string) =>
  healthReports.find(known => known.person === person && known.day === day)
export const healthReportsOf = (person: number) => healthReports.filter(known => known.person === person)

/** The days of the health calendar: six past days, today and tomorrow. All but tomorrow can be filled in. */
export const healthDays = () => Array.from({ length: 8 }, (_, at) => inDays(at - 6, '8:00'))

/** Stores a runner's health on one day. A second report for that day replaces the first. */
export function reportHealth(known: HealthReport) {
  if (!(Number(known.temperature) > 30 && Number(known.temperature) < 45)) refuse('体温填写有误')
  if (!healthDays().some(date => dayOf(date) === known.day && date <= inDays(0, '8:00'))) refuse('这一天不能打卡')
  const before = healthReportOf(known.person, known.day)
  if (before) Object.assign(before, known)
  else healthReports.push(known)
}

/** What the event pass shows about a runner's health. They are well unless today's report says otherwise. */
export function healthOf(person: number) {
  const today = healthReportOf(person, dayOf(new Date()))
  return { isWell: !today?.isAbnormal, today, test: latest(person, 'test'), vaccine: latest(person, 'vaccine') }
}

const { qing, zhe, man } = sampleUsers
for (const { id: person } of [qing, zhe, man]) {
  const document = { person, image: photoUrl('goods-file-text-mint'), name: '已识别' }
  const at = (days: number, time: string) => timeText(inDays(days, time))
  const vaccine = { ...document, kind: 'vaccine' as const }
  const test = { ...document, kind: 'test' as const }
  addHealthDocument({
    ...vaccine,
    image: 'dose-1',
    time: at(-260, '0:00').slice(0, 10),
    text: '第1针',
    sent: inDays(-250),
  })
  addHealthDocument({
    ...vaccine,
    image: 'dose-2',
    time: at(-66, '0:00').slice(0, 10),
    text: '第2针',
    sent: inDays(-60),
  })
  addHealthDocument({
    ...test,
    image: photoUrl('river-day-walk-3'),
    time: at(-9, '9:20'),
    text: '',
    name: '',
    sent: inDays(-8),
  })
  addHealthDocument({ ...test, time: at(-1, '10:05'), text: '阴性', sent: inDays(-1, '16:30') })

  const usual = { person, isAbnormal: false, symptoms: '', address: 'Quenlo市鹭洲区鸢江南路128号' }
  const days = ['36.5', '36.4', '37.6', '', '36.6', '36.5', ...(person === qing.id ? [] : ['36.5'])]
  days.forEach((temperature, index) => {
    const day = dayOf(inDays(index - 6))
    const cold = { isAbnormal: true, symptoms: JSON.stringify([{ id: 5, value: '有点着凉' }]) }
    if (temperature) reportHealth({ ...usual, day, temperature, ...(temperature > '37.3' && cold) })
  })
}
