import { HttpFailure } from '@/platform/http'
import { addon } from '../api/addon'
import { v1 } from '../api/v1'
import { Refusal, SignInNeeded } from '../failures'
import { lookUpWell } from '../look-up'
import { take } from '../records'
import { askClockLead } from '../server-clock'
import { session } from '../session'
import { forgetRun, holdRun, keepRun, openTrack, storedRuns, type Fix, type StoredRun } from './stored'

/** The stretches between pauses. A way along a route is one, whatever came between. */
export function trackText(fixes: readonly Fix[], isWhole: boolean) {
  const stretches: object[][] = []
  for (const { latitude: lat, longitude: lng, time, starts } of fixes) {
    if (!stretches.length || (starts && !isWhole)) stretches.push([])
    stretches.at(-1)!.push({ lat, lng, time })
  }
  return btoa(JSON.stringify(stretches))
}

/** Without a way there is nothing to send. Along a route, the servers also want to see one that led nowhere. */
export const isWorthSending = ({ catetype, distance }: StoredRun, { length }: readonly Fix[]) =>
  length > 1 && (distance > 0 || catetype === 1)

/** Somebody else may use the app by the time that an answer comes. */
function checkOwner({ owner }: StoredRun) {
  if (owner !== session.vuex_user.id) throw new SignInNeeded()
}

async function post(run: StoredRun) {
  const isRoute = run.catetype === 1
  // The servers compare the times of positions with the event's, and some phones are set an hour off.
  const ahead = Math.round((await askClockLead()) / 1000)
  checkOwner(run)
  const fixes = openTrack(run)
    .fixes.slice(0, run.ended)
    .map(fix => ({ ...fix, time: fix.time - ahead }))
  const reply = await v1.saveCoordinateHistory.reply<unknown, { time?: number }>({
    time: run.time,
    step: run.steps,
    walk_type: 2,
    activity_type: '2',
    activity_id: run.match_id,
    coordinate: trackText(fixes, isRoute),
    ncount: isRoute ? run.ncount : '',
  })
  // Only along a route does it mean that the run was taken.
  if (Number(reply.code) === -1 && !isRoute) throw new Refusal(reply.msg)
  return reply.time ?? Date.now() / 1000
}

const secondsOf = (clock: string | number) =>
  String(clock)
    .split(':')
    .reduce((sum, part) => sum * 60 + (Number(part) || 0), 0)

/**
 * What the servers count for an event: the seconds of its best run or, where runs are added up, the kilometres of all.
 * Answers nothing where nobody can tell.
 */
async function countedFor({ match_id, credited }: StoredRun) {
  const seen = await lookUpWell(async () => {
    if (credited === undefined)
      return secondsOf(take(await addon.omMatchFinish({ match_id }), { use_time: '' }).use_time)
    return Number(take(await addon.signSuccess({ match_id }), { user_kilometer: 0 }).user_kilometer)
  })
  // Whoever has no result yet is refused one.
  return seen && (seen.found ?? (credited === undefined ? 0 : undefined))
}

/** The servers measure a track in their own way. */
const isAbout = (kilometres: number, distance: number) =>
  Math.abs(kilometres - distance) <= Math.max(distance * 0.05, 0.05)

/**
 * Whether it is this run that has arrived: one that is taken for another is lost, so a single one is known to the second
 * only, and one of several by the kilometres that it adds.
 */
const hasArrived = ({ credited, distance, time }: StoredRun, before: number, now: number) =>
  credited === undefined ? now === before + time : now > before && isAbout(now - before, distance)

/**
 * Settles the event's earlier runs whose replies got lost. The event's kilometres tell whether such a run has arrived:
 * had it 12 before and has 17 now, the run of 5 is there. So the next run must not be added before that is known.
 */
async function settleBefore({ id, match_id }: StoredRun) {
  const isUnsure = (run: StoredRun) => run.match_id === match_id && run.id < id && run.unanswered !== undefined
  for (const { id: earlier } of storedRuns().filter(isUnsure).reverse()) {
    const release = await holdRun({ id: earlier }, 10_000)
    try {
      // Whoever had it may have settled it.
      const run = storedRuns().find(run => run.id === earlier && isUnsure(run))
      if (run && release) await sendRun(run)
    } catch (error) {
      // A refused run is settled, too.
      if (!(error instanceof Refusal)) throw error
    } finally {
      release?.()
    }
  }
}

/** Sends a run that was ended, so that it arrives once, and answers when (in Unix seconds). From then on it is the servers'. */
export async function sendRun(run: StoredRun) {
  checkOwner(run)
  const { unanswered, credited } = run
  const isAddedUp = credited !== undefined
  if (isAddedUp) await settleBefore(run)
  const counted = isAddedUp || unanswered !== undefined ? await countedFor(run) : 0
  checkOwner(run)
  // Of a run that they have up to the event's distance, the servers take the rest at any time.
  if (unanswered !== undefined && counted !== undefined && !run.saved && hasArrived(run, unanswered, counted)) {
    forgetRun(run)
    return Date.now() / 1000
  }
  const note = (before?: number) => {
    run.unanswered = before
    keepRun(run)
  }
  note(isAddedUp ? (counted ?? unanswered ?? credited) : 0)
  try {
    // When everybody finishes, the servers answer late: what counts is when they took the run.
    const time = await post(run)
    forgetRun(run)
    return time
  } catch (error) {
    if (!(error instanceof HttpFailure)) note()
    throw error
  }
}

/** Sends the way so far; the run goes on. */
export const sendSoFar = post
