import { refuse } from '../../refusal'
import { inDays, minutesAfter } from '../dates'
import { entries, entriesOf, finish, type Entry } from '../events/entries'
import type { CityEvent } from '../events/events'
import { stateOf } from '../shop/orders'
import { personOf, realNameOf, sampleUsers } from '../people/people'
import { raceOf, stageOf } from './races'
import { dutyAt, needsStaff } from './staff'
import { materialOf, moveStock } from './stock'

/** The steps for a runner on the race day, in this order. */
export type RaceDayStep = 'kit' | 'bagIn' | 'rollCall' | 'finisher' | 'bagOut'

/** A person's entry in a race, and what has happened on the race day. Endpoints use the entry's id for it. */
export interface Runner {
  entry: Entry
  /** When the runner did each step of the race day, such as fetching the kit. The roll call is stored in the entry. */
  done: Partial<Record<Exclude<RaceDayStep, 'rollCall'>, Date>>
  /** When the runner's clock started. */
  started?: Date
  finished?: Date
  hasQuit: boolean
  hasAnsweredQuestions: boolean
}

const runners = new Map<Entry, Runner>()

const isRunner = ({ event, order }: Entry) => !!raceOf(event) && stateOf(order) === 'paid'

export function runnerOf(entry: Entry): Runner {
  const known = runners.get(entry)
  if (known) return known
  const runner: Runner = { entry, done: {}, hasQuit: false, hasAnsweredQuestions: false }
  runners.set(entry, runner)
  return runner
}

/** A person's `Runner` for each race: first races under way, then those just over, then coming, then older ones. */
export function runnersOf(person: number) {
  const order = { running: 0, rollCall: 1, coming: 3, over: 4 }
  // Races that are just over come before future ones, as runners still have to fetch their bags and medals.
  const placeOf = (event: CityEvent) => (stageOf(event) === 'over' && needsStaff(event) ? 2 : order[stageOf(event)])
  return entriesOf(person)
    .filter(isRunner)
    .map(runnerOf)
    .sort(({ entry: { event: a } }, { entry: { event: b } }) => {
      const [first, second] = [placeOf(a), placeOf(b)]
      return (
        first - second || (first === order.over ? Number(b.start) - Number(a.start) : Number(a.start) - Number(b.start))
      )
    })
}

/** Finds a person's part in a race, by the race's or the entry's id. Without both, it is their current or next race. */
export const ownRunner = (person: number, { match, player }: { match?: string; player?: string }) =>
  runnersOf(person).find(
    ({ entry }) => (!match || entry.event.id === Number(match)) && (!player || entry.id === Number(player)),
  ) ?? refuse('您未参加过比赛')

export const isDone = ({ entry, done }: Runner, step: RaceDayStep) =>
  step === 'rollCall' ? !!entry.hasCheckedIn : !!done[step]

/** How long an event pass is valid. */
export const PASS_MINUTES = 5
const passes: { person: number; code: string; until: Date }[] = []

export function givePass(person: number) {
  const until = minutesAfter(new Date(), PASS_MINUTES)
  const code = String(Math.floor(1e7 + Math.random() * 9e7))
  passes.push({ person, code, until })
  if (passes.length > 1000) passes.shift()
  return { code, until }
}

/** The code with which staff find a runner: from the event pass, the identity card or the bib. */
export interface ShownCode {
  match?: string
  type?: string
  code?: string
}

export function runnerByCode({ match, type, code }: ShownCode) {
  const words = code?.trim().toUpperCase()
  if (!words) refuse('请出示赛事通、身份证或号码布')
  const pass = passes.findLast(pass => pass.code === words)
  if (type === 'dc_code' && !pass) refuse('验证码不正确')
  if (type === 'dc_code' && pass!.until < new Date()) refuse('赛事通已失效，请选手刷新后再出示')
  const isMeant = ({ person, number }: Entry) =>
    type === 'dc_code'
      ? person === pass!.person
      : type === 'id_card'
        ? personOf(person)?.identity?.card === words
        : number === words
  const entry = entries.find(entry => entry.event.id === Number(match) && isRunner(entry) && isMeant(entry))
  return entry ? runnerOf(entry) : refuse('没有找到这名选手的报名信息')
}

/** Name and bib, so that staff can see whether they have the right runner. */
export const nameAndBibOf = ({ entry: { person, number } }: Runner) => `${realNameOf(person)} ${number}`

/** Returns why a runner can't do this step of the race day, or undefined if they can. */
export function faultOf(runner: Runner, step: RaceDayStep): string | undefined {
  const { done, hasQuit, finished } = runner
  if (isDone(runner, step))
    return {
      kit: '已领取过参赛包',
      bagIn: '包已经存过了',
      rollCall: '已检录',
      finisher: '已领取过完赛包',
      bagOut: '你的包包已经取完了哦',
    }[step]
  if (step === 'bagOut') return done.bagIn ? undefined : '这名选手没有存包'
  if (hasQuit) return '选手已退赛'
  return step === 'finisher' && !finished ? '选手还没有完赛' : undefined
}

/**
 * Records that a runner has done a step of the race day. Staff or the runner may ask for it. If goods are handed out,
 * they are also booked out of the warehouse.
 */
export function doStep(runner: Runner, step: RaceDayStep, staff: number, time = new Date()) {
  const fault = faultOf(runner, step)
  if (fault) refuse(fault)
  const goods = { kit: 'KIT', finisher: 'FINISH' }[step as string]
  if (goods)
    moveStock(staff, {
      material: materialOf(goods),
      direction: 'out',
      count: 1,
      remarks: nameAndBibOf(runner),
      time,
      isBound: true,
    })
  if (step === 'rollCall') runner.entry.hasCheckedIn = true
  else runner.done[step] = time
}

/** Records that the runner with this code has done a step of the race day. Only the goods team may record it. */
export function serveRunner(staff: number, shown: ShownCode, step: RaceDayStep) {
  if (dutyAt(staff, shown.match).class !== 'goods') refuse('只有物资组可以为选手办理')
  const runner = runnerByCode(shown)
  const fault = faultOf(runner, step)
  if (fault) refuse(`${nameAndBibOf(runner)}：${fault}`)
  doStep(runner, step, staff)
  return nameAndBibOf(runner)
}

/** Takes a runner out of the race. The app may send this twice, so a second time is no error. */
export function quit(runner: Runner) {
  if (runner.finished) refuse('您已完赛，不能退赛')
  runner.hasQuit = true
}

/**
 * Handles a report of how far a runner has come. The first report during the race starts the runner's clock. A finish
 * that is reported after the race still counts if the runner finished in time. `pace` is in seconds per kilometre.
 */
export function updateRunner(runner: Runner, kilometres: number, { kcal = 0, pace = 0 } = {}) {
  const { entry, hasQuit, finished } = runner
  if (hasQuit || finished) return
  const stage = stageOf(entry.event)
  if (stage === 'running') runner.started ??= new Date()
  const { started } = runner
  const { kilometres: whole = Infinity } = entry.group
  if (!started || kilometres < whole) return

  const seconds = secondsToFinish(started, pace * whole)
  const time = new Date(Number(started) + seconds * 1000)
  if (stage === 'over' && time > entry.event.end) return
  runner.finished = time
  finish(entry, { seconds, kilometres, kcal, steps: Math.round(kilometres * 1150), isFinished: true, time })
}

/** If a finish is reported later than this, its time is worked out from the runner's pace. */
const MAX_REPORT_DELAY_SECONDS = 60

/**
 * The time of a runner whose finish has just been reported. If the report is late, as after a while without a network,
 * it is what the runner needed at their pace. `atPace` is 0 if the pace is unknown.
 */
function secondsToFinish(started: Date, atPace: number) {
  const untilNow = Math.round((Date.now() - Number(started)) / 1000)
  return atPace && atPace < untilNow - MAX_REPORT_DELAY_SECONDS ? Math.round(atPace) : untilNow
}

const { zhe, man, mu } = sampleUsers

/** Both of today's sample runners have done the steps before the start, and one of them has finished. */
for (const { id } of [zhe, man]) {
  const runner = runnersOf(id).find(({ entry }) => entry.event.id === 6)!
  doStep(runner, 'kit', mu.id, inDays(-1, '15:20'))
  doStep(runner, 'bagIn', mu.id, minutesAfter(new Date(), -245))
  // `doStep` isn't used for the roll call. After a reload of this module, the entry is still checked in, so `doStep`
  // would refuse.
  runner.entry.hasCheckedIn = true
  runner.started = minutesAfter(new Date(), id === man.id ? -215 : -95)
  if (id === man.id) updateRunner(runner, runner.entry.group.kilometres!, { kcal: 2100 })
}
