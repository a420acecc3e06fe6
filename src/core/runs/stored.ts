import { isRecord, readStorageAs } from '../api/records'
import { session } from '../session/session'
import { acquireLock } from '@/platform/locks'
import { readStorage, removeStorage, storageInfo, watchStorage, writeStorage } from '@/platform/storage'
import { readLegacyRun } from './legacy'

/** One position of a run. After a reload, distance and check points are computed from the positions again. */
export interface Fix {
  latitude: number
  longitude: number
  /** When the phone was at this position, in Unix seconds. */
  time: number
  /** Running time up to this position, in seconds. */
  at: number
  /**
   * Set for the first position of a run, and for the first after a pause or an interruption: the way to it is unknown.
   */
  starts?: true
}

/**
 * A run of an online race that isn't uploaded yet. The run is stored every second, so its positions have storage keys
 * of their own.
 */
export interface StoredRun {
  /** When the run began, in ms. */
  id: number
  /** The runner's user id. Nobody else sees or sends the run. */
  owner?: number
  match_id: string
  /** 1 if the run follows a route with check points. */
  catetype: number
  /** In kilometres. */
  distance: number
  /** Running time in seconds. */
  time: number
  steps: number
  /** How many check points were passed. */
  ncount: number
  /** Kilometres of the runner's earlier runs in the same event; undefined if the event doesn't add runs up. */
  credited?: number
  /** When the latest position came, in Unix seconds. */
  lastTimestamp: number
  /** Number of positions when the runner ended the run: only these are sent. Undefined until the run is ended. */
  ended?: number
  /**
   * The runner's kilometres in the event before this run, or 0 if the event doesn't add runs up. Undefined unless the
   * run was sent and no reply has come.
   */
  unanswered?: number
  /** Whether the run was already uploaded when the runner reached the event's distance. */
  saved?: boolean
  /** Whether the runner had already finished the event, so that this run wins no medal. */
  isExtra?: boolean
  /** Whether the run has reached half the event's distance. Like `totalVoice`, this is only noted on iPhones. */
  halfVoice?: boolean
  /** Whether the event's distance is reached, with earlier runs if the event adds runs up. */
  totalVoice?: boolean
}

export const newRun = (match_id: string, isRoute: boolean): StoredRun => ({
  id: Date.now(),
  owner: session.vuex_user.id,
  match_id,
  catetype: isRoute ? 1 : 0,
  distance: 0,
  time: 0,
  steps: 0,
  ncount: 0,
  lastTimestamp: 0,
})

const RUNS_KEY = 'marathonOnlineData'
const TRACK_KEY = 'originalArray'
/** Positions per stored piece of a track. To store a new position, only the last piece is written again. */
const FIXES_PER_PIECE = 100
const keyOf = (id: number, piece: number) => `${TRACK_KEY}:${id}:${piece}`

/**
 * Older versions of the app stored a single run under this key. Converts it to a list, and assigns the run to the
 * signed-in user.
 */
function convertOlderRun() {
  const kept = readStorage(RUNS_KEY)
  const older = session.vuex_user.id && isRecord(kept) && readLegacyRun(kept, readStorage(TRACK_KEY))
  if (!older) return
  const { match_id, isRoute, figures } = older
  const fixes: Fix[] = older.fixes
  const run = { ...newRun(match_id, isRoute), ...figures }
  for (let at = 0; at < fixes.length; at += FIXES_PER_PIECE)
    writeStorage(keyOf(run.id, at / FIXES_PER_PIECE), fixes.slice(at, at + FIXES_PER_PIECE))
  writeStorage(RUNS_KEY, [run])
  removeStorage(TRACK_KEY)
}

function allRuns() {
  convertOlderRun()
  return readStorageAs<StoredRun[]>(RUNS_KEY, [{ distance: 0, time: 0, steps: 0, ncount: 0, lastTimestamp: 0 }])
}

/**
 * The signed-in user's runs, the latest first. Leaves out a run whose positions can't be read, as when the phone's
 * database hangs: it must not be sent without them, nor overwritten.
 */
export const storedRuns = () =>
  allRuns()
    .filter(({ id, owner }) => owner === session.vuex_user.id && readStorage(keyOf(id, 0)))
    .sort((a, b) => b.id - a.id)

/** Whether a run still has to be uploaded. */
export const isRunStored = (id: number) => storedRuns().some(run => run.id === id)

/** Calls `changed` whenever a run is added, changed or uploaded. */
export const watchRuns = (changed: () => void) => watchStorage(RUNS_KEY, changed)

export const storeRun = (run: StoredRun) =>
  writeStorage(RUNS_KEY, [...allRuns().filter(({ id }) => id !== run.id), run])

export function forgetRun({ id }: Pick<StoredRun, 'id'>) {
  const others = allRuns().filter(run => run.id !== id)
  writeStorage(RUNS_KEY, others.length ? others : undefined)
  for (let piece = 0; readStorage(keyOf(id, piece)); piece++) removeStorage(keyOf(id, piece))
}

/** A workout as its page last stored it. Runs of online races are stored as `StoredRun` instead. */
export interface Workout<Run = object> {
  /** When the workout began, in ms. */
  id: number
  owner?: number
  /** Path of the page that records the workout. `query` is the query of that page. */
  path: string
  query: Record<string, string | undefined>
  run: Run
}

/** Each workout has a key of its own, so that none overwrites another. */
const WORKOUT_KEY = 'unfinishedWorkout:'
const keysOfWorkouts = () => storageInfo().keys.filter(key => key.startsWith(WORKOUT_KEY))
export const workoutOf = <Run = object>(id: number) => readStorage<Workout<Run>>(WORKOUT_KEY + id)
export const storeWorkout = (workout: Workout) => writeStorage(WORKOUT_KEY + workout.id, workout)
export const forgetWorkout = (id: number) => removeStorage(WORKOUT_KEY + id)

/** The signed-in user's workouts, the latest first. */
export const storedWorkouts = () =>
  keysOfWorkouts()
    .map(key => readStorage<Workout>(key))
    .filter(workout => isRecord(workout) && workout.owner === session.vuex_user.id)
    .filter(workout => workout !== undefined)
    .sort((a, b) => b.id - a.id)

/** Storage keys of all workouts, and of all runs that have positions, whoever ran them. */
export function keysOfRuns() {
  const trackKeys = storageInfo().keys.filter(key => key.startsWith(`${TRACK_KEY}:`))
  return [...keysOfWorkouts(), ...(trackKeys.length ? [RUNS_KEY, ...trackKeys] : [])]
}

/** Reads the stored positions of a run. `add` stores another position. */
export function openTrack({ id }: StoredRun) {
  const fixes: Fix[] = []
  for (let piece = 0, part; (part = readStorageAs<Fix[]>(keyOf(id, piece), [{}])).length; piece++) fixes.push(...part)
  return {
    fixes: fixes as readonly Fix[],
    add(fix: Fix) {
      fixes.push(fix)
      const piece = Math.floor((fixes.length - 1) / FIXES_PER_PIECE)
      writeStorage(keyOf(id, piece), fixes.slice(piece * FIXES_PER_PIECE))
    },
  }
}

/**
 * Locks a run for all tabs of the browser while it is recorded or sent. Returns the function that releases it, or
 * undefined if another tab still has it after `timeoutMs`: a page that closes takes a moment to release it.
 */
export const lockRun = ({ id }: Pick<StoredRun, 'id'>, timeoutMs = 300) => acquireLock(`run:${id}`, timeoutMs)
