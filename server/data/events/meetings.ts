import { refuse } from '../../refusal'
import { dayOf, inDays, unixSeconds } from '../dates'
import { recordsOfPeople } from '../records'
import { eventOf, events, stateOfEvent, type CityEvent, type Project } from './events'
import { exercises, trainings, type TrainingRecord } from '../training/exercises'
import { people, sampleUsers } from '../people/people'
import { earnedAtMeetings, addTransaction } from '../people/points'

/** Who has entered the password of a meeting. Each entry is a person's id and an event's id. */
const knownPasswords = new Set<string>()

export const isOpenTo = (event: CityEvent, person = 0) =>
  !event.meeting?.password || knownPasswords.has(`${person} ${event.id}`)

export function unlockMeeting(person: number, event: CityEvent, password?: string) {
  if (event.meeting?.password !== password) refuse('密码错误')
  knownPasswords.add(`${person} ${event.id}`)
}

export const meetingOf = (id: number) => {
  const event = eventOf(id)
  return { event, ...(event.meeting ?? refuse('活动不存在')) }
}

/** Results for an event, by one person or by all. */
export const resultsIn = (event: CityEvent, person?: number) =>
  trainings.filter(
    ({ purpose, person: by }) =>
      purpose.kind === 'activity' && purpose.id === String(event.id) && (person === undefined || by === person),
  )

interface Done {
  count: number
  seconds: number
  kcal: number
  time?: Date
}

/** Stores a result. A person's first result of the day in each exercise earns points. */
export function addResult(person: number, event: CityEvent, project: Project, { time = new Date(), ...done }: Done) {
  const isFirst = !resultsIn(event, person).some(
    training => training.purpose.project === project.id && dayOf(timeOf(training)) === dayOf(time),
  )
  trainings.push({
    ...done,
    person,
    project_id: exercises.find(({ jump }) => jump === project.jump)?.project_id ?? 0,
    title: project.title,
    time: unixSeconds(time),
    purpose: { kind: 'activity', id: String(event.id), project: project.id },
  })
  if (isFirst) addTransaction(person, 'points', Math.max(1, Math.round(done.count / 20)), event.title, time, event.id)
}

const timeOf = ({ time }: TrainingRecord) => new Date(time * 1000)

/**
 * Finds an exercise of a meeting by the `id` that it has there. Pages for schools send the exercise's `project_id`
 * instead.
 */
export const projectOf = (projects: Project[], id: number) =>
  projects.find(project => project.id === id) ??
  projects.find(({ jump }) => exercises.some(({ project_id, jump: name }) => name === jump && project_id === id)) ??
  refuse('没有这个项目')

/** Checks and stores a result that the app has sent. */
export function submitResult(person: number, id: number, projectId: number, done: Done) {
  const { event, projects } = meetingOf(id)
  const project = projectOf(projects, projectId)
  const state = stateOfEvent(event)
  if (state !== 'running') refuse(state === 'coming' ? '活动未开始' : '活动已结束')
  if (!isOpenTo(event, person)) refuse('请先输入参与密码')
  if ([done.count, done.seconds, done.kcal].some(Number.isNaN)) refuse('成绩不完整')
  addResult(person, event, project, done)
}

export interface RankingRow {
  person: number
  count: number
  seconds: number
  points: number
}

/** Ranks people in one exercise of a meeting: by their best result or, if `isTotal`, by the sum of their results. */
export function rankingIn(event: CityEvent, { id, type, value, jump }: Project, isTotal: boolean): RankingRow[] {
  const isWhole = !jump
  const counting = resultsIn(event).filter(
    ({ purpose, count }) => isWhole || (purpose.project === id && (type !== 'counted' || count >= value)),
  )
  const earned = earnedAtMeetings().filter(transaction => transaction.event === event.id)
  const put = (figures: number[], better = Math.max) =>
    isTotal ? figures.reduce((sum, figure) => sum + figure, 0) : better(...figures)

  const ranking = [...new Set(counting.map(({ person }) => person))].map(person => {
    const own = counting.filter(result => result.person === person)
    return {
      person,
      count: put(own.map(({ count }) => count)),
      seconds: put(
        own.map(({ seconds }) => seconds),
        Math.min,
      ),
      points: put([0, ...earned.filter(transaction => transaction.person === person).map(({ amount }) => amount)]),
    }
  })
  return ranking.sort((a, b) => {
    if (isWhole) return b.points - a.points
    if (type !== 'counted') return b.count - a.count
    return isTotal ? b.seconds - a.seconds : a.seconds - b.seconds
  })
}

/** The days on which somebody trained for an event, the latest first. */
export const daysOf = (person: number, event: CityEvent) => [
  ...new Set(
    resultsIn(event, person)
      .map(training => dayOf(timeOf(training)))
      .sort()
      .reverse(),
  ),
]

/**
 * For how many days in a row a person has trained for an event, up to today or, if they haven't yet today, up to
 * yesterday.
 */
export function daysInARow(person: number, event: CityEvent) {
  const days = daysOf(person, event)
  const start = days[0] === dayOf(new Date()) ? 0 : 1
  const end = days.findIndex((day, at) => day !== dayOf(inDays(-start - at)))
  return end < 0 ? days.length : end
}

const SUBMISSIONS_A_DAY = 3
const submissions = recordsOfPeople<{ person: number; event: number; time: Date }>()

/** Accepts a video of a result, for judges to look at later. Returns how many more videos the person may send today. */
export function submitResultVideo(person: number, event: CityEvent, video?: string) {
  if (!video) refuse('请上传视频')
  if (stateOfEvent(event) !== 'running') refuse('活动未开始或已结束')
  const today = submissions.filter(
    submission => submission.person === person && submission.event === event.id && submission.time >= inDays(0),
  )
  if (today.length >= SUBMISSIONS_A_DAY) refuse('今日提交次数已用完')
  submissions.push({ person, event: event.id, time: new Date() })
  return SUBMISSIONS_A_DAY - today.length - 1
}

/** A number between `from` and `to`. It depends on the seed alone, so that sample results stay the same. */
const sampleNumber = (seed: number, from: number, to: number) => from + ((Math.abs(seed) * 7919) % (to - from + 1))

/** Adds sample results of a person in one exercise of a meeting, for every second or third of its latest days. */
function addSampleResults(person: number, event: CityEvent, project: Project) {
  const until = Math.min(0, Math.round((event.end.getTime() - inDays(0).getTime()) / 86_400_000))
  for (let day = -1 - (person % 3); day > -6; day -= 2 + (person % 2)) {
    const isCounted = project.type === 'counted'
    const count = isCounted ? project.value : sampleNumber(person + day, 38, 168)
    const seconds = isCounted ? Math.round(project.value * (1 + sampleNumber(person - day, 0, 90) / 60)) : 60
    const time = inDays(until + day, `${7 + (person % 12)}:${10 + (person % 45)}`)
    if (time > event.start) addResult(person, event, project, { count, seconds, kcal: Math.round(count / 8), time })
  }
}

for (const event of events.filter(event => event.meeting && stateOfEvent(event) !== 'coming')) {
  const { projects, isForSchools } = event.meeting!
  // The last of the sample users are pupils.
  const athletes = isForSchools ? people.slice(-72) : people.slice(1, 64)
  for (const { id } of athletes)
    for (const project of projects.filter(({ jump }) => jump)) addSampleResults(id, event, project)
}

/** Sample results of the main sample user at two sports meetings. */
const { qing } = sampleUsers
const addSampleResult = (id: number, day: number, count: number) => {
  const { event, projects } = meetingOf(id)
  const project = projects.find(({ jump }) => jump === 'jump6')!
  addResult(qing.id, event, project, { count, seconds: 60, kcal: Math.round(count / 8), time: inDays(day, '7:20') })
}
addSampleResult(11, -4, 96)
addSampleResult(11, -2, 104)
for (const day of [-8, -6, -5, -3, -2, -1]) addSampleResult(13, day, 100 + 2 * day)
