import { metresBetween, placeOf, type Place } from '../../map/ground'
import { refuse } from '../../refusal'
import { minutesAfter } from '../dates'
import { recordsOfPeople } from '../records'
import type { CityEvent } from '../events/events'
import { realNameOf } from '../people/people'
import { stageOf } from './races'
import { dutiesOf, isWithinPost, isAway, needsStaff, newDutyPost, staffAt, type Duty, type DutyPost } from './staff'

/** A call for help. It becomes the task of a doctor. */
export interface HelpCall {
  id: number
  event: CityEvent
  person: number
  place: Place
  address: string
  time: Date
  /** What staff report about somebody else; undefined if people call for themselves. */
  report?: string
}

export interface Task {
  id: number
  duty: Duty
  post: DutyPost
  from: Date
  to: Date
  content: string
  state: 'ahead' | 'running' | 'paused' | 'done'
  /** Whether staff have to stay at the post until the task's time is over, unless they ask for leave. */
  isGuard: boolean
  call?: HelpCall
}

const tasks: Task[] = []
export const helpCalls = recordsOfPeople<HelpCall>({ outliveAccount: true })

const MAX_DELAY_MINUTES = 15

function addTask(duty: Duty, known: Pick<Task, 'from' | 'to' | 'content'> & Partial<Task>) {
  const task: Task = { id: tasks.length + 1, duty, post: duty.post, state: 'ahead', isGuard: false, ...known }
  tasks.push(task)
  return task
}

/** What somebody has to do at a race, in the order of the day. */
export const tasksOf = (duty: Duty) => {
  if (!tasks.some(task => task.duty === duty && !task.call)) plan(duty)
  return tasks.filter(task => task.duty === duty).sort((a, b) => Number(a.from) - Number(b.from))
}

export const taskOf = (person: number, id?: string) =>
  dutiesOf(person)
    .flatMap(tasksOf)
    .find(task => task.id === Number(id)) ?? refuse('任务不存在')

/** The task to show: first a call for help, then the task under way, then the next one. */
export function currentTask(duty: Duty) {
  const open = tasksOf(duty).filter(({ state }) => state !== 'done')
  return (
    open.find(({ call }) => call) ??
    open.find(({ state }) => state === 'running') ??
    open.find(({ state }) => state === 'paused') ??
    open[0]
  )
}

/** How many unfinished calls for help a doctor has, besides `inHand`. */
export const otherHelpCallCount = (duty: Duty, inHand?: Task) =>
  tasksOf(duty).filter(task => task.call && task.state !== 'done' && task !== inHand).length

export const isLate = ({ state, from }: Task) => state === 'ahead' && minutesAfter(from, MAX_DELAY_MINUTES) < new Date()

/** What the person can do next with a task. */
export function actionOf({ state, post, duty, isGuard, to }: Task): 'go' | 'begin' | 'complete' | 'leave' | 'redo' {
  if (state === 'done' || state === 'paused') return 'redo'
  if (state !== 'running') return isWithinPost(post, duty.seen) ? 'begin' : 'go'
  return isGuard && to > new Date() ? 'leave' : 'complete'
}

/**
 * By person on duty: the task that they last tried to begin during another one, and when they were warned of that (ms).
 */
const warnings = new Map<Duty, { task: Task; time: number }>()
/** How long after the warning a second try switches to the new task. A later try only warns again. */
const CONFIRM_MS = 20_000

function isWarned(task: Task) {
  const warning = warnings.get(task.duty)
  return warning?.task === task && Date.now() - warning.time < CONFIRM_MS
}

/**
 * Begins or continues a task. If another one is under way, the first request only returns a warning, except for a call
 * for help.
 */
export function begin(task: Task) {
  const { duty } = task
  if (task.state === 'running') refuse('任务已经在执行了')
  const running = tasksOf(duty).find(({ state }) => state === 'running')
  if (running && !task.call && !isWarned(task)) {
    warnings.set(duty, { task, time: Date.now() })
    return '您有正在执行中的任务，再次签到将切换'
  }
  warnings.delete(duty)
  if (running) running.state = 'paused'
  task.state = 'running'
  // Beginning a task at the post also counts as arriving there.
  if (task.post === duty.post && !duty.needsPhoto) duty.arrived ??= new Date()
  return '签到成功'
}

export function complete(task: Task) {
  if (task.state !== 'running') refuse('任务没有在执行')
  task.state = 'done'
}

const isMedic = (duty: Duty) => duty.class === 'medic'

const isMissing = (address: string) => !address || address.startsWith('（')
/**
 * The text of a call for help, as the doctor reads it. Its address may be missing, or hold only a remark in brackets.
 */
function plea({ person, address, report }: HelpCall) {
  const name = realNameOf(person)
  const where = isMissing(address) ? `位置见地图${address}` : address
  return report ? `${report}（${name}上报，${where}）` : `${name}需要医疗救助，${where}`
}

/**
 * Finds the doctor for a call. Free doctors are preferred, then those who have arrived or sent a position, then the
 * nearest.
 */
function doctorFor({ event, person, place }: HelpCall) {
  const isBusy = (duty: Duty) => tasks.some(task => task.duty === duty && task.call && task.state !== 'done')
  const far = ({ seen, post }: Duty) => metresBetween(seen ?? post.place ?? placeOf([0, 0]), place)
  const hasCome = ({ arrived, seen }: Duty) => !!arrived || !!seen
  const rank = (duty: Duty) => Number(isBusy(duty)) * 2 + Number(!hasCome(duty))
  return staffAt(event)
    .filter(duty => isMedic(duty) && duty.person !== person && !isAway(duty))
    .sort((a, b) => rank(a) - rank(b) || far(a) - far(b))[0]
}

/**
 * Takes a call for help, and returns whether a doctor comes. If the person already has an open call for themselves, a
 * second one only moves it to the new place.
 */
export function callForHelp(event: CityEvent, person: number, place: Place, address = '', report?: string) {
  if (stageOf(event) === 'coming' || !needsStaff(event)) return false
  const known = tasks.find(
    ({ call, state }) => call?.event === event && call.person === person && !call.report && state !== 'done',
  )
  if (known?.call && !report) {
    Object.assign(known.call, { place, address })
    Object.assign(known, { content: plea(known.call), post: { ...known.post, place } })
    return true
  }
  const call: HelpCall = { id: helpCalls.length + 1, event, person, place, address, time: new Date(), report }
  const doctor = doctorFor(call)
  if (!doctor) return false
  helpCalls.push(call)
  const to = minutesAfter(call.time, 30)
  addTask(doctor, { from: call.time, to, content: plea(call), post: newDutyPost('求助位置', place), call })
  return true
}

const PLANS: Record<Duty['class'], string[]> = {
  goods: ['给选手递水，清理纸杯', '清点饮用水和香蕉，低于十箱时申请补充', '整理场地，把剩余物资送回库房'],
  marshal: ['守住路口，直到最后一名选手通过', '检查锥桶和指示牌', '协助恢复交通'],
  referee: ['核对终点计时，处理举报', '确认前三名成绩', '签署成绩公告'],
  medic: ['在医疗点待命，留意抽筋和中暑的选手', '沿赛道巡视', '登记当天的救助情况'],
  volunteer: ['领取志愿者物资，听岗前说明', '在赛道旁引导选手', '清理赛道旁的垃圾'],
}
const SLOT_MINUTES = 30

/**
 * Plans a person's tasks at a race, from 90 minutes before its start. If the race will have started by the next full or
 * half hour, the tasks begin at that time instead.
 */
function plan(duty: Duty) {
  const next = new Date(Math.ceil(Date.now() / (SLOT_MINUTES * 60_000)) * SLOT_MINUTES * 60_000)
  const start = duty.event.start > next ? minutesAfter(duty.event.start, -90) : next
  PLANS[duty.class].forEach((content, at) =>
    addTask(duty, {
      content,
      from: minutesAfter(start, at * 180),
      to: minutesAfter(start, at * 180 + 150),
      isGuard: duty.class === 'marshal' && !at,
    }),
  )
}
