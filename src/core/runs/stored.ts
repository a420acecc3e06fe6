import { isRecord, readKept } from '../records'
import { session } from '../session'
import { hold } from '@/platform/locks'
import { readStorage, removeStorage, storageInfo, watchStorage, writeStorage } from '@/platform/storage'
import { readOlderRun } from './older'

/** One position of a run. Nothing that is measured is kept apart from them: all of it can be had from them again. */
export interface Fix {
  latitude: number
  longitude: number
  /** When it came, in Unix seconds. */
  time: number
  /** Running time, in seconds. */
  at: number
  /** Nobody knows the way to it: it follows a pause or a break-off. */
  starts?: true
}

/** A run of an event that has not reached the servers, in figures that are small enough to be written every second. */
export interface StoredRun {
  /** When it began, in ms. */
  id: number
  /** Whose it is. Nobody else sees or sends it. */
  owner?: number
  match_id: string
  /** 1: along a route with check points. */
  catetype: number
  /** In kilometres. */
  distance: number
  /** Running time in seconds. */
  time: number
  steps: number
  /** How many check points were passed. */
  ncount: number
  /** Kilometres that earlier runs of the same event have brought; none where each run counts for itself. */
  credited?: number
  /** When the latest position came, in Unix seconds. */
  lastTimestamp: number
  /** Its runner has ended it, after so many positions: it is to be sent as it was then. */
  ended?: number
  /** It was sent and nobody knows whether it arrived: what the servers counted before, in seconds or, added up, in kilometres. */
  unanswered?: number
  /** The servers already have the way up to the event's distance. */
  saved?: boolean
  /** Its runner had finished the event before: it wins nothing. */
  isExtra?: boolean
  halfVoice?: boolean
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

const RUNS = 'marathonOnlineData'
const WAY = 'originalArray'
/** A new position writes one piece anew, never the whole track. */
const PIECE = 100
const keyOf = (id: number, piece: number) => `${WAY}:${id}:${piece}`

/** An older app has kept one run, as a record in place of this list. Whoever is signed in ran it. */
function takeUpOlder() {
  const kept = readStorage(RUNS)
  const older = session.vuex_user.id && isRecord(kept) && readOlderRun(kept, readStorage(WAY))
  if (!older) return
  const { match_id, isRoute, figures } = older
  const fixes: Fix[] = older.fixes
  const run = { ...newRun(match_id, isRoute), ...figures }
  for (let at = 0; at < fixes.length; at += PIECE) writeStorage(keyOf(run.id, at / PIECE), fixes.slice(at, at + PIECE))
  writeStorage(RUNS, [run])
  removeStorage(WAY)
}

function allRuns() {
  takeUpOlder()
  return readKept<StoredRun[]>(RUNS, [{ distance: 0, time: 0, steps: 0, ncount: 0, lastTimestamp: 0 }])
}

/**
 * The runs of whoever is signed in, the latest first. One whose way can't be read, as when the phone's database hangs,
 * waits untouched for the next start: it must be neither sent without it nor written over.
 */
export const storedRuns = () =>
  allRuns()
    .filter(({ id, owner }) => owner === session.vuex_user.id && readStorage(keyOf(id, 0)))
    .sort((a, b) => b.id - a.id)

/** Whether the servers don't have it yet. */
export const isStored = (id: number) => storedRuns().some(run => run.id === id)

/** Hears whenever one comes, goes on, or has arrived. */
export const watchRuns = (changed: () => void) => watchStorage(RUNS, changed)

export const keepRun = (run: StoredRun) => writeStorage(RUNS, [...allRuns().filter(({ id }) => id !== run.id), run])

export function forgetRun({ id }: Pick<StoredRun, 'id'>) {
  const others = allRuns().filter(run => run.id !== id)
  writeStorage(RUNS, others.length ? others : undefined)
  for (let piece = 0; readStorage(keyOf(id, piece)); piece++) removeStorage(keyOf(id, piece))
}

/** A workout that belongs to no event's track, as it was when its page was last seen. */
export interface Workout<Run = object> {
  /** When it began, in ms. */
  id: number
  owner?: number
  /** The page that records it, and with what it was opened. */
  path: string
  query: Record<string, string | undefined>
  run: Run
}

/** They have a key each: none takes another's place. */
const WORKOUT = 'unfinishedWorkout:'
const keysOfWorkouts = () => storageInfo().keys.filter(key => key.startsWith(WORKOUT))
export const workoutOf = <Run = object>(id: number) => readStorage<Workout<Run>>(WORKOUT + id)
export const keepWorkout = (workout: Workout) => writeStorage(WORKOUT + workout.id, workout)
export const forgetWorkout = (id: number) => removeStorage(WORKOUT + id)

/** Those of whoever is signed in, the latest first. */
export const storedWorkouts = () =>
  keysOfWorkouts()
    .map(key => readStorage<Workout>(key))
    .filter(workout => isRecord(workout) && workout.owner === session.vuex_user.id)
    .filter(workout => workout !== undefined)
    .sort((a, b) => b.id - a.id)

/** Where the runs that have a way, and the workouts, are stored, whoever ran them. */
export function keysOfRuns() {
  const ways = storageInfo().keys.filter(key => key.startsWith(`${WAY}:`))
  return [...keysOfWorkouts(), ...(ways.length ? [RUNS, ...ways] : [])]
}

/** The positions of a run, as they are stored and as they are added. */
export function openTrack({ id }: StoredRun) {
  const fixes: Fix[] = []
  for (let piece = 0, part; (part = readKept<Fix[]>(keyOf(id, piece), [{}])).length; piece++) fixes.push(...part)
  return {
    fixes: fixes as readonly Fix[],
    add(fix: Fix) {
      fixes.push(fix)
      const piece = Math.floor((fixes.length - 1) / PIECE)
      writeStorage(keyOf(id, piece), fixes.slice(piece * PIECE))
    },
  }
}

/**
 * Who records or sends a run has it alone, also in other tabs of the browser. Answers how to let go of it, or nothing
 * when somebody else has it for so many ms: who lets go needs a moment for it.
 */
export const holdRun = ({ id }: Pick<StoredRun, 'id'>, patience = 300) => hold(`run:${id}`, patience)
