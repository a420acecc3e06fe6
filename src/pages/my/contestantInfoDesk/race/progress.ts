import { bell, chancesOf, learnPace, planeBell, UNKNOWN_PACE, type Pace } from './chances'
import type { Place } from './course'
import { distanceFrom, type Measure } from './measure'

/** `heardAt` tells a new place from one that is only told again, as to a page that begins to listen. Times are in ms. */
export type Sighting = Place & { at: number; heardAt: number }

/** Somebody may be so many metres from the start: how likely they run there, and how likely they rest. */
interface Guess {
  metre: number
  runs: number
  rests: number
}

/**
 * How far somebody is. A course may pass a place several times, on its next lap or on the way back, and phones go dark: so
 * every place where they may be is weighed. Whom the phone has not followed to the finish says themselves that they are there.
 */
export interface Progress extends Pace {
  /** Where they were last, and when. */
  seen?: Omit<Sighting, 'at'>
  at: number
  /** Their weights total 1. */
  guesses: readonly Guess[]
  /** So many metres of the course the phone has seen them run, and for so many seconds it has not seen them. */
  followed: number
  unseen: number
  /** Since when they don't run, as far as the phone can see. */
  stoodFrom: number
  /** When they came to the finish, if they may be there. */
  arrivedAt?: number
}

/** These are in metres: so near the course somebody is on it, so far from it they have lost it. */
const REACHED = 60
const ASTRAY = 200
const AT_FINISH = 30
/** How far off receivers usually are beside the course. */
const ASIDE = 15
/** Who rests stays so near their place, and on a small course within that share of it. So far from the finish are the medals. */
const RESTING = 140
const SMALL = 0.4
const MEDALS = 150
/** Places that lie closer are one to a runner. */
const ONE_PLACE = 150

/** Shares that are enough: to ask somebody, to learn from them, to end a race, and of a course that they were seen running. */
const POSSIBLE = 0.1
const LIKELY = 0.9
const SURE = 0.99
const FOLLOWED = 0.95
/** In metres a second: who is slower stands, and who is faster rides. */
const SLOWEST = 0.5
const FASTEST = 6.5
/** In seconds: whoever is heard of so often has not been out of sight. */
const WATCHED = 60
/** In ms: who stands so long may have finished. */
const PATIENCE = 120_000

export const atStart = (at: number): Progress => ({
  ...UNKNOWN_PACE,
  at,
  followed: 0,
  unseen: 0,
  stoodFrom: at,
  guesses: [{ metre: 0, runs: 0, rests: 1 }],
})

/**
 * Goes on from what the phone has kept, or begins. Some races begin early, and the race time may be heard late. What an
 * earlier version of the app has kept doesn't say whom it followed. Who has said that they have finished may be seen later.
 */
export const resume = (kept: Progress | undefined, startedAt: number, seenAt: number) =>
  kept && 'followed' in kept && (kept.seen || kept.followed) ? kept : atStart(Math.min(startedAt, kept?.at ?? seenAt))

const weightOf = ({ runs, rests }: Guess) => runs + rests
const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0)

/** The same, with weights that total 1. */
function shared(guesses: readonly Guess[]): Guess[] {
  const total = sum(guesses.map(weightOf))
  return guesses.map(({ metre, runs, rests }) => ({ metre, runs: runs / total, rests: rests / total }))
}

/** Somebody is seen somewhere. Who has finished has done so for good, and at that time. */
export function advance(before: Progress, { at, ...here }: Sighting, course: Measure): Progress {
  const { places, step, length, extent } = course
  // Phones also set their clocks back.
  const seconds = Math.abs(at - before.at) / 1000
  if (!seconds || before.seen?.heardAt === here.heardAt || hasFinished(before, course)) return before
  const far = places.map(distanceFrom(here))
  const passes: { metre: number; aside: number }[] = []
  far.forEach((aside, index) => {
    if (aside < REACHED && aside <= (far[index - 1] ?? Infinity) && aside < (far[index + 1] ?? Infinity))
      passes.push({ metre: index * step, aside })
  })

  const found = new Map<number, Guess>()
  function add(metre: number, { runs = 0, rests = 0 }) {
    const place = metre > length - AT_FINISH ? length : metre
    const guess = found.get(place) ?? { metre: place, runs: 0, rests: 0 }
    guess.runs += runs
    guess.rests += rests
    found.set(place, guess)
  }

  const moved = distanceFrom(here)(before.seen ?? places[0]!)
  const chances = chancesOf(before, seconds, moved, !before.seen)
  const atMedals = planeBell(far.at(-1)!, MEDALS)
  const resting = Math.min(RESTING, SMALL * extent)
  let advanced = 0
  for (const guess of before.guesses) {
    const { metre } = guess
    const rests = guess.runs * chances.beginsToRest + guess.rests * chances.restsOn
    const running = weightOf(guess) - rests
    const away = passes.length ? far[Math.round(metre / step)]! : 0
    const stayed = rests * chances.stayed * Math.exp(-0.5 * (away / (metre < length ? resting : MEDALS)) ** 2)
    const near = passes.find(pass => pass.metre > metre && pass.metre < metre + REACHED)?.metre ?? metre
    advanced += stayed * (near - metre)
    add(near, { runs: stayed * chances.setsOff, rests: stayed * (1 - chances.setsOff) })
    for (const pass of passes) {
      const metres = pass.metre - metre
      if (metres < -REACHED) continue
      const runs = running * chances.ran(metres) * bell(pass.aside, ASIDE)
      add(Math.max(pass.metre, metre), { runs })
      advanced += runs * metres
    }
    if (metre < length) add(length, { rests: running * chances.ranAtLeast(length - metre) * atMedals })
  }

  const total = sum([...found.values()].map(weightOf))
  // Nobody can have come there: the receiver has slipped.
  if (total < 1e-6 / seconds) return before
  const guesses = shared([...found.values()]).filter(guess => weightOf(guess) > 1e-4)
  const running = sum(guesses.map(({ runs }) => runs))
  const isWatched = seconds <= WATCHED
  const metres = advanced / total
  const hasRun = metres > SLOWEST * seconds
  const hasMoved = hasRun || !before.seen || (!isWatched && moved > REACHED)
  // Who was at the finish before may have waited there for their start.
  const mayHaveRunAll = FASTEST * seconds > FOLLOWED * length
  const cameAt = hasRun || mayHaveRunAll ? at : (before.arrivedAt ?? at)
  return {
    ...before,
    ...(isWatched && running > LIKELY && learnPace(before, seconds, metres / running)),
    followed: before.followed + (isWatched && metres < FASTEST * seconds ? metres : 0),
    unseen: before.unseen + (isWatched ? 0 : seconds),
    stoodFrom: hasMoved ? at : before.stoodFrom,
    arrivedAt: finishOf(guesses, course) > POSSIBLE ? cameAt : undefined,
    seen: here,
    at,
    guesses,
  }
}

const finishOf = (guesses: readonly Guess[], { length }: Measure) =>
  sum(guesses.filter(({ metre }) => metre === length).map(weightOf))

/** Nobody's race ends without their word, unless the phone has followed them over the course. */
export const hasFinished = ({ guesses, followed }: Progress, course: Measure) =>
  followed > FOLLOWED * course.length && finishOf(guesses, course) > SURE

/**
 * Whether only they can tell if they have finished: it looks so, though the phone has not followed them, or they no longer
 * run and may have run unseen what is missing.
 */
export function mayHaveFinished({ at, guesses, followed, unseen, stoodFrom }: Progress, course: Measure, now: number) {
  const enough = FOLLOWED * course.length
  if (followed < enough && finishOf(guesses, course) > POSSIBLE) return true
  return now - stoodFrom >= PATIENCE && followed + FASTEST * (unseen + (now - at) / 1000) > enough
}

/** How many metres somebody has most likely covered: all of them only when that is certain. */
export function coveredBy(progress: Progress, course: Measure) {
  const { length } = course
  if (hasFinished(progress, course)) return length
  const onTheWay = progress.guesses.filter(({ metre }) => metre < length)
  const placeOf = (guess: Guess) => onTheWay.filter(({ metre }) => Math.abs(metre - guess.metre) < ONE_PLACE)
  // The likeliest place, and there the likeliest metre.
  const weigh = (guess: Guess) => sum(placeOf(guess).map(weightOf)) + weightOf(guess)
  const [likeliest] = onTheWay.sort((one, other) => weigh(other) - weigh(one))
  return likeliest?.metre ?? length - AT_FINISH
}

/** A runner has said whether they have finished. If not, they are elsewhere, at the latest just before the finish. */
export function settle(progress: Progress, isFinish: boolean, { length }: Measure): Progress {
  if (isFinish) return { ...progress, guesses: [{ metre: length, runs: 0, rests: 1 }], followed: length }
  const others = progress.guesses.filter(({ metre }) => metre < length)
  if (!others.length) others.push({ metre: length - AT_FINISH, runs: 1, rests: 0 })
  return { ...progress, guesses: shared(others), arrivedAt: undefined }
}

/** Whether somebody is far from all that may lie before them, and not at the medals. */
export function isAstray({ guesses }: Progress, here: Place, course: Measure) {
  const { places, step } = course
  const covered = Math.min(...guesses.map(({ metre }) => metre))
  const distance = distanceFrom(here)
  return (
    finishOf(guesses, course) < POSSIBLE &&
    places.slice(Math.round(covered / step)).every(place => distance(place) > ASTRAY)
  )
}
