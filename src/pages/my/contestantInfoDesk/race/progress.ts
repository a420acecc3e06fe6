import { normalDensity, likelihoodOf, learnPace, planeDensity, UNKNOWN_PACE, type Pace } from './likelihood'
import type { LatLng } from './course'
import { distanceFrom, type MeasuredCourse } from './measure'

/**
 * A position of the runner. `heardAt` is when the phone found it, `at` when the app read it (ms). The app may read the
 * same position again, for example when a page opens.
 */
export type Sighting = LatLng & { at: number; heardAt: number }

/** A place where the runner may be, in metres from the start, with the probabilities that they run or rest there. */
interface Guess {
  metre: number
  runs: number
  rests: number
}

/**
 * How far a runner has come. A course may pass a place several times, on its next lap or on the way back, and phones
 * lose their signal: so each place where the runner may be has a probability. If the phone hasn't followed the runner
 * to the finish, it asks them whether they are there.
 */
export interface Progress extends Pace {
  /** The last position, if there has been one. */
  seen?: Omit<Sighting, 'at'>
  at: number
  /** The probabilities of all guesses add up to 1. */
  guesses: readonly Guess[]
  /** Metres of the course that the runner covered while the phone had positions. */
  followed: number
  /** Seconds for which the phone had no positions. */
  unseen: number
  /** Since when the runner has been standing still, as far as the phone can see. */
  stoodFrom: number
  /** Since when the runner may have been at the finish; undefined if they are hardly there. */
  arrivedAt?: number
}

/** Within this distance of the course, a runner is on it. */
const NEAR_M = 60
/** At this distance from the course, a runner has left it. */
const ASTRAY_M = 200
const AT_FINISH_M = 30
/** Usual error of positions, at right angles to the course. */
const ASIDE_ERROR_M = 15
/** Usual distance between a resting runner and their place on the course. */
const RESTING_M = 140
/** On a small course, resting runners stay closer to it: usually within this share of the course's diagonal. */
const RESTING_SHARE = 0.4
/** Usual distance between finishers and the finish, as they get their medals nearby. */
const MEDALS_M = 150
/** Guesses that are closer together count as one place. */
const SAME_PLACE_M = 150

/** From this probability of being at the finish on, a runner may have finished. */
const POSSIBLE_FINISH = 0.1
/** From this probability of being at the finish on, a runner has most likely finished. */
const LIKELY_FINISH = 0.7
/** A runner's pace is only updated if they were running with at least this probability. */
const LIKELY_RUN = 0.9
/** From this probability of being at the finish on, a runner counts as finished. */
const SURE_FINISH = 0.99
/** This share of the course counts as all of it, as positions are inexact. */
const WHOLE_COURSE_SHARE = 0.95
/** A slower runner is standing. */
const MIN_RUNNING_MPS = 0.5
/** A faster runner is in a vehicle. */
const MAX_RUNNING_MPS = 6.5
/** If more time than this passes between two positions, the runner counts as unseen meanwhile. */
const MAX_GAP_SECONDS = 60
/** A runner who stands still for this long may have finished. */
const STANDING_MS = 120_000

export const progressAtStart = (at: number): Progress => ({
  ...UNKNOWN_PACE,
  at,
  followed: 0,
  unseen: 0,
  stoodFrom: at,
  guesses: [{ metre: 0, runs: 0, rests: 1 }],
})

/**
 * Returns the stored progress if it can be continued, and otherwise new progress at the start. That begins with the
 * race, or when the phone first finds the runner if that is earlier: some races begin early.
 */
export const resumeProgress = (
  kept: Progress | undefined,
  startedAt: number,
  seenAt: number,
  { length }: MeasuredCourse,
) =>
  // An older app version stored no `followed`. Progress without a position only counts if the finish is confirmed. If the
  // organiser has shortened the course, a guess may lie beyond the new finish, though the runner is still on the way.
  kept && 'followed' in kept && (kept.seen || kept.followed) && kept.guesses.every(({ metre }) => metre <= length)
    ? kept
    : progressAtStart(Math.min(startedAt, kept?.at ?? seenAt))

const weightOf = ({ runs, rests }: Guess) => runs + rests
const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0)

/** Scales the probabilities so that they add up to 1. */
function normalized(guesses: readonly Guess[]): Guess[] {
  const total = sum(guesses.map(weightOf))
  return guesses.map(({ metre, runs, rests }) => ({ metre, runs: runs / total, rests: rests / total }))
}

/**
 * Updates the progress with a new position. Once the runner has finished, it no longer changes. `startedAt` is when the
 * runner started (ms).
 */
export function updateProgress(
  before: Progress,
  { at, ...here }: Sighting,
  course: MeasuredCourse,
  startedAt = 0,
): Progress {
  // Not negative, even if the phone's clock was set back.
  const seconds = Math.abs(at - before.at) / 1000
  if (!seconds || before.seen?.heardAt === here.heardAt || hasFinished(before, course)) return before

  const moves = movesTo(here, before, seconds, course)
  const found = guessesAfter(moves, course)
  const total = sum(found.map(weightOf))
  // The runner can hardly have got to this position: it must be wrong, and is ignored.
  if (total < 1e-6 / seconds) return before
  const guesses = normalized(found).filter(guess => weightOf(guess) > 1e-4)
  const covered = sum(moves.map(move => move.probability * move.covered)) / total
  const after: Progress = { ...before, seen: here, at, guesses }

  const isWatched = seconds <= MAX_GAP_SECONDS
  if (isWatched) {
    const running = sum(guesses.map(({ runs }) => runs))
    if (running > LIKELY_RUN) Object.assign(after, learnPace(before, seconds, covered / running))
    if (covered < MAX_RUNNING_MPS * seconds) after.followed += covered
  } else after.unseen += seconds

  const hasRun = covered > MIN_RUNNING_MPS * seconds
  // After a gap, being at another place also counts as moving, even if that is off the course.
  const isElsewhere = !before.seen || (!isWatched && distanceFrom(here)(before.seen) > NEAR_M)
  if (hasRun || isElsewhere) after.stoodFrom = at

  // A runner who waits for the start near the finish may seem to have arrived already. So the time of arrival is set
  // anew whenever they have run since the last position, or may have run the whole course unseen. In the second case,
  // it is kept if they had most likely finished already, and had arrived after their start.
  const mayHaveRunAll = MAX_RUNNING_MPS * seconds > WHOLE_COURSE_SHARE * course.length
  const hadFinished = hasLikelyFinished(before, course) && (before.arrivedAt ?? 0) > startedAt
  const isNewArrival = hasRun || (mayHaveRunAll && !hadFinished)
  const arrivedAt = isNewArrival ? at : (before.arrivedAt ?? at)
  after.arrivedAt = finishProbability(guesses, course) > POSSIBLE_FINISH ? arrivedAt : undefined
  return after
}

/** Something that the runner may have done since their last position. */
interface Move {
  /** Where it has brought them, in metres from the start. */
  to: number
  /** Metres of the course that the phone saw them cover. Negative if positions tremble backwards. */
  covered: number
  probability: number
  /** How likely they are running now, if they have done this. Otherwise, they rest. */
  runs: number
}

/**
 * Returns all that may have brought the runner to a new position. From each place where they may have been, they have
 * rested, run to a place where the course passes the position, or finished unseen.
 */
function movesTo(here: LatLng, before: Progress, seconds: number, course: MeasuredCourse): Move[] {
  const { places, step, length, extent } = course
  const distances = places.map(distanceFrom(here))
  const passes = findPasses(distances, step)
  const likelihood = likelihoodOf(before, seconds, distanceFrom(here)(before.seen ?? places[0]!), !before.seen)
  const atMedals = planeDensity(distances.at(-1)!, MEDALS_M)

  return before.guesses.flatMap(guess => {
    const { metre } = guess
    const isAtFinish = metre >= length
    const resting = guess.runs * likelihood.beginsToRest + guess.rests * likelihood.restsOn
    const running = weightOf(guess) - resting

    // Runners who rest on the course are near their place, or have walked on a little. Off it, they may be anywhere.
    const away = passes.length ? distances[Math.round(metre / step)]! : 0
    const usuallyAway = isAtFinish ? MEDALS_M : Math.min(RESTING_M, RESTING_SHARE * extent)
    const near = passes.find(pass => pass.metre > metre && pass.metre < metre + NEAR_M)?.metre ?? metre
    const rested = {
      to: near,
      covered: near - metre,
      probability: resting * likelihood.stayed * Math.exp(-0.5 * (away / usuallyAway) ** 2),
      runs: likelihood.setsOff,
    }
    const ran = passes
      .filter(pass => pass.metre >= metre - NEAR_M)
      .map(pass => ({
        to: Math.max(pass.metre, metre),
        covered: pass.metre - metre,
        probability: running * likelihood.ran(pass.metre - metre) * normalDensity(pass.aside, ASIDE_ERROR_M),
        runs: 1,
      }))
    const finishedUnseen = {
      to: length,
      covered: 0,
      probability: running * likelihood.ranAtLeast(length - metre) * atMedals,
      runs: 0,
    }
    return isAtFinish ? [rested, ...ran] : [rested, ...ran, finishedUnseen]
  })
}

/** Finds where the course passes a position: several times if it has laps, and never if the position is off it. */
const findPasses = (distances: readonly number[], step: number) =>
  distances
    .map((aside, index) => ({ metre: index * step, aside }))
    .filter(
      ({ aside }, index) =>
        aside < NEAR_M && aside <= (distances[index - 1] ?? Infinity) && aside < (distances[index + 1] ?? Infinity),
    )

/** Adds up the probabilities of all moves to the same place. */
function guessesAfter(moves: readonly Move[], { length }: MeasuredCourse) {
  const guesses = new Map<number, Guess>()
  for (const { to, probability, runs } of moves) {
    const metre = to > length - AT_FINISH_M ? length : to
    const guess = guesses.get(metre) ?? { metre, runs: 0, rests: 0 }
    guess.runs += probability * runs
    guess.rests += probability * (1 - runs)
    guesses.set(metre, guess)
  }
  return [...guesses.values()]
}

const finishProbability = (guesses: readonly Guess[], { length }: MeasuredCourse) =>
  sum(guesses.filter(({ metre }) => metre === length).map(weightOf))

/**
 * Whether the runner has most likely finished, though the phone can't be sure. Their time of arrival is kept until they
 * confirm the finish, even if they do so hours later or at home.
 */
export const hasLikelyFinished = ({ guesses }: Progress, course: MeasuredCourse) =>
  finishProbability(guesses, course) > LIKELY_FINISH

/**
 * Whether the runner has finished for sure: the phone has followed them over the whole course, or they have confirmed
 * it.
 */
export const hasFinished = ({ guesses, followed }: Progress, course: MeasuredCourse) =>
  followed > WHOLE_COURSE_SHARE * course.length && finishProbability(guesses, course) > SURE_FINISH

/**
 * Returns whether to ask the runner if they have finished. They may be at the finish although the phone hasn't followed
 * them there, or they stand still and may have covered the rest of the course unseen.
 */
export function mayHaveFinished(
  { at, guesses, followed, unseen, stoodFrom }: Progress,
  course: MeasuredCourse,
  now: number,
) {
  const enough = WHOLE_COURSE_SHARE * course.length
  if (followed < enough && finishProbability(guesses, course) > POSSIBLE_FINISH) return true
  return now - stoodFrom >= STANDING_MS && followed + MAX_RUNNING_MPS * (unseen + (now - at) / 1000) > enough
}

/** Metres that the runner has most likely covered. The whole course counts only if they have finished for sure. */
export function coveredBy(progress: Progress, course: MeasuredCourse) {
  const { length } = course
  if (hasFinished(progress, course)) return length
  const onTheWay = progress.guesses.filter(({ metre }) => metre < length)
  const placeOf = (guess: Guess) => onTheWay.filter(({ metre }) => Math.abs(metre - guess.metre) < SAME_PLACE_M)
  // Adds up the probabilities of all guesses at the same place, and this one's again, so that the likeliest of them
  // wins.
  const weigh = (guess: Guess) => sum(placeOf(guess).map(weightOf)) + weightOf(guess)
  const [likeliest] = onTheWay.sort((one, other) => weigh(other) - weigh(one))
  return likeliest?.metre ?? length - AT_FINISH_M
}

/**
 * Applies the runner's answer whether they have finished. If they haven't, removes the guesses at the finish. If no
 * others are left, the runner counts as just before the finish.
 */
export function applyFinishAnswer(progress: Progress, isFinish: boolean, { length }: MeasuredCourse): Progress {
  if (isFinish) return { ...progress, guesses: [{ metre: length, runs: 0, rests: 1 }], followed: length }
  const others = progress.guesses.filter(({ metre }) => metre < length)
  if (!others.length) others.push({ metre: length - AT_FINISH_M, runs: 1, rests: 0 })
  return { ...progress, guesses: normalized(others), arrivedAt: undefined }
}

/** Whether the runner has left the course: they are far from the part that is still ahead, and hardly at the finish. */
export function isAstray({ guesses }: Progress, here: LatLng, course: MeasuredCourse) {
  const { places, step } = course
  const covered = Math.min(...guesses.map(({ metre }) => metre))
  const distance = distanceFrom(here)
  return (
    finishProbability(guesses, course) < POSSIBLE_FINISH &&
    places.slice(Math.round(covered / step)).every(place => distance(place) > ASTRAY_M)
  )
}
