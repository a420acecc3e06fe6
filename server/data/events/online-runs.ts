import { refuse } from '../../refusal'
import { addPosition, startTracking } from '../../run-tracking'
import type { Place } from '../../map/ground'
import { entryOf, isEntered, type Entry, type Result } from './entries'
import type { CityEvent } from './events'
import { addWorkout, paceText, workouts } from '../training/workouts'

export const KILOMETRES_A_STEP = 0.00065
export const KILOCALORIES_A_KILOMETRE = 70

export interface Run {
  /**
   * When the run began, in ms. The app may send a run again, longer than before: this value shows that it is the same
   * run.
   */
  began: number
  /** When the run ended. The app may send it days later. */
  ended?: Date
  kilometres: number
  seconds: number
  steps: number
  track: Place[]
  /** How many check points the runner has passed. */
  passed?: number
}

const runsByEntry = new Map<Entry, (Result & { began: number; workout?: number })[]>()

export const onlineEntry = (person: number, event: number) =>
  (isEntered(person, event) && entryOf(person, event)) || refuse('您还未报名这场比赛')

/** Length of a track in metres. Its stretches are separated by pauses. */
export function lengthOf(stretches: { place: Place; seconds: number }[][]) {
  return stretches.reduce((sum, stretch) => {
    const underway = startTracking(60)
    for (const { place, seconds } of stretch)
      addPosition(underway, { place, seconds: seconds - stretch[0]!.seconds }, seconds * 1000)
    return sum + underway.metres
  }, 0)
}

/**
 * If the last run is too short by at most this share, the event still counts as finished. Servers measure less
 * precisely than phones.
 */
const MAX_SHORTFALL = 0.03

function isPassed({ online }: CityEvent, passed = 0) {
  const { route, share = '' } = online ?? {}
  return !route || passed / route.length > parseFloat(share) / 100
}

/** Stores a run for an event, and a workout with it. If the run was sent before, it is replaced. */
export function addRun(entry: Entry, { began, ended = new Date(), kilometres, seconds, steps, track, passed }: Run) {
  const known = runsByEntry.get(entry) ?? (entry.result ? [{ ...entry.result, began: 0 }] : [])
  const same = known.find(run => run.began === began)
  const kcal = Math.round(kilometres * KILOCALORIES_A_KILOMETRE)
  const workout = {
    person: entry.person,
    title: entry.event.title,
    kind: 2 as const,
    kilometres,
    seconds,
    calories: kcal,
    pace: `${paceText(kilometres, seconds)}’’`,
    track,
    ended,
  }
  const saved = workouts.find(({ id }) => id === same?.workout)
  const { id } = saved ? Object.assign(saved, workout) : addWorkout(workout)
  const isFinished = isPassed(entry.event, passed) && kilometres * (1 + MAX_SHORTFALL) >= (entry.group.kilometres ?? 0)
  const run = { began, kilometres, seconds, steps, kcal, time: new Date(), isFinished, workout: id }
  const all = [...known.filter(other => other !== same), run]
  runsByEntry.set(entry, all)
  entry.result = entry.event.online?.isCumulative ? summed(entry, all) : best(all)
  return id
}

/** Adds up all runs. The time counts only up to the finish, so that nobody loses a place by running on. */
function summed({ group }: Entry, all: (Result & { began: number })[]) {
  const total: Result = { kilometres: 0, seconds: 0, kcal: 0, steps: 0, time: new Date(), isFinished: false }
  for (const { kilometres, seconds, kcal, steps } of all.toSorted((a, b) => a.began - b.began)) {
    const left = (group.kilometres ?? 0) - total.kilometres
    if (!total.isFinished) total.seconds += Math.round(seconds * Math.min(left / kilometres, 1))
    total.isFinished ||= kilometres * (1 + MAX_SHORTFALL) >= left
    total.kilometres += kilometres
    total.kcal += kcal
    total.steps += steps
  }
  return total
}

/** The fastest finish or, if there is none, the longest run. */
const best = (all: Result[]) =>
  [...all].sort(
    (a, b) =>
      Number(b.isFinished) - Number(a.isFinished) ||
      (a.isFinished ? a.seconds - b.seconds : b.kilometres - a.kilometres),
  )[0]

/** A walk, or a run for an event, that hasn't ended yet. It is measured in steps. */
export interface OpenWalk {
  seconds: number
  steps: number
  event: string
}
const openWalks = new Map<string, OpenWalk>()

const keyOf = (person: number, kind: 'walk' | 'run') => `${kind} ${person}`
export const openWalkOf = (person: number, kind: 'walk' | 'run') => openWalks.get(keyOf(person, kind))
export const storeOpenWalk = (person: number, kind: 'walk' | 'run', walk: OpenWalk) =>
  openWalks.set(keyOf(person, kind), walk)
export const removeOpenWalk = (person: number, kind: 'walk' | 'run') => openWalks.delete(keyOf(person, kind))
export const walkedKilometres = ({ steps }: Pick<OpenWalk, 'steps'>) => steps * KILOMETRES_A_STEP
export const stepsOf = (kilometres: number) => Math.round(kilometres / KILOMETRES_A_STEP)

/** Stores a walk of which only the steps and the time are known. */
export function addWalk(person: number, { steps, seconds }: Pick<OpenWalk, 'steps' | 'seconds'>) {
  const kilometres = walkedKilometres({ steps })
  return addWorkout({
    person,
    title: `健步走 ${steps}步`,
    kind: 3,
    kilometres,
    seconds,
    calories: Math.round(kilometres * KILOCALORIES_A_KILOMETRE),
    pace: `${paceText(kilometres, seconds)}’’`,
    track: [],
    ended: new Date(),
  })
}
