import { HttpFailure } from '@/platform/http'
import { addon } from '../api/addon'
import { v1 } from '../api/v1'
import { Refusal, SignInNeeded } from '../api/failures'
import { lookUpWithRetries } from '../api/look-up'
import { parseRecord } from '../api/records'
import { fetchPhoneClockLeadMs } from '../api/phone-clock'
import { session } from '../session/session'
import { forgetRun, lockRun, storeRun, openTrack, storedRuns, type Fix, type StoredRun } from './stored'

/**
 * Writes the positions of a run in the format of the servers: one list for each stretch between two pauses. For a run
 * along a route, there is a single list.
 */
export function trackText(fixes: readonly Fix[], isWhole: boolean) {
  const stretches: object[][] = []
  for (const { latitude: lat, longitude: lng, time, starts } of fixes) {
    if (!stretches.length || (starts && !isWhole)) stretches.push([])
    stretches.at(-1)!.push({ lat, lng, time })
  }
  return btoa(JSON.stringify(stretches))
}

/**
 * Whether a run has enough positions and distance to be sent. Along a route, the servers also accept a distance of 0.
 */
export const isWorthSending = ({ catetype, distance }: StoredRun, { length }: readonly Fix[]) =>
  length > 1 && (distance > 0 || catetype === 1)

/** Throws if another user has signed in meanwhile, as the run would be sent in their name. */
function checkOwner({ owner }: StoredRun) {
  if (owner !== session.vuex_user.id) throw new SignInNeeded()
}

async function postRun(run: StoredRun) {
  const isRoute = run.catetype === 1
  // Corrects the times of the positions, as some phones are set an hour off: the servers compare these times with those
  // of the event.
  const ahead = Math.round((await fetchPhoneClockLeadMs()) / 1000)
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
  // For a run along a route, the code -1 means that the run was saved. For any other run, it is a refusal.
  if (Number(reply.code) === -1 && !isRoute) throw new Refusal(reply.msg)
  return reply.time ?? Date.now() / 1000
}

const secondsOf = (clock: string | number) =>
  String(clock)
    .split(':')
    .reduce((sum, part) => sum * 60 + (Number(part) || 0), 0)

/**
 * Returns what the servers have counted for the runner in an event: the seconds of the best run or, if the event adds
 * runs up, the kilometres of all runs. Returns undefined if that can't be found out.
 */
async function countedFor({ match_id, credited }: StoredRun) {
  const seen = await lookUpWithRetries(async () => {
    if (credited === undefined)
      return secondsOf(parseRecord(await addon.omMatchFinish({ match_id }), { use_time: '' }).use_time)
    return Number(parseRecord(await addon.signSuccess({ match_id }), { user_kilometer: 0 }).user_kilometer)
  })
  // The servers refuse to show a result if there is none yet: that counts as 0 seconds.
  return seen && (seen.found ?? (credited === undefined ? 0 : undefined))
}

/** Whether two distances in kilometres are about the same. The servers measure a track in their own way. */
const isAbout = (kilometres: number, distance: number) =>
  Math.abs(kilometres - distance) <= Math.max(distance * 0.05, 0.05)

/**
 * Whether a run has reached the servers, judged by what they had counted before and count now. If the event adds runs
 * up, the kilometres must have grown by about the run's distance. Otherwise, the time must match to the second. If
 * another run were mistaken for this one, this one would be lost.
 */
const hasArrived = ({ credited, distance, time }: StoredRun, before: number, now: number) =>
  credited === undefined ? now === before + time : now > before && isAbout(now - before, distance)

/**
 * Sends earlier runs of the event whose replies got lost, unless they have arrived. The event's kilometres show that
 * only until another run is sent, so this comes first.
 */
async function settleBefore({ id, match_id }: StoredRun) {
  const isUnsure = (run: StoredRun) => run.match_id === match_id && run.id < id && run.unanswered !== undefined
  for (const { id: earlier } of storedRuns().filter(isUnsure).reverse()) {
    const release = await lockRun({ id: earlier }, 10_000)
    try {
      // Another tab may have settled the run while we waited for its lock.
      const run = storedRuns().find(run => run.id === earlier && isUnsure(run))
      if (run && release) await sendRun(run)
    } catch (error) {
      // A refusal settles the earlier run, too. Any other error is thrown.
      if (!(error instanceof Refusal)) throw error
    } finally {
      release?.()
    }
  }
}

/**
 * Sends a run that was ended, so that it counts only once, and removes it from the phone. Returns when the servers
 * saved it, in Unix seconds.
 */
export async function sendRun(run: StoredRun) {
  checkOwner(run)
  const { unanswered, credited } = run
  const isAddedUp = credited !== undefined
  if (isAddedUp) await settleBefore(run)
  const counted = isAddedUp || unanswered !== undefined ? await countedFor(run) : 0
  checkOwner(run)
  // Of a run with `saved`, the servers may have only the part up to the event's distance. So the whole run is sent
  // again in any case, and replaces that part.
  if (unanswered !== undefined && counted !== undefined && !run.saved && hasArrived(run, unanswered, counted)) {
    forgetRun(run)
    return Date.now() / 1000
  }
  const note = (before?: number) => {
    run.unanswered = before
    storeRun(run)
  }
  note(isAddedUp ? (counted ?? unanswered ?? credited) : 0)
  try {
    // The time in the reply counts, not the time at which the reply arrives: when many runners finish at once, the
    // servers reply late.
    const time = await postRun(run)
    forgetRun(run)
    return time
  } catch (error) {
    if (!(error instanceof HttpFailure)) note()
    throw error
  }
}

/** Sends the positions so far of a run that isn't ended. */
export const sendRunSoFar = postRun
