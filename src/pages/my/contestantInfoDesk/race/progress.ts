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
 * every place where they may be is weighed, until a later sighting or they themselves tell.
 */
export interface Progress extends Pace {
  /** Where they were last, and when. */
  seen?: Omit<Sighting, 'at'>
  at: number
  /** Their weights total 1. */
  guesses: readonly Guess[]
  /** Since when nobody can tell where they are. */
  doubtedFrom?: number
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

/** Shares that are certain enough to ask nobody, and to end a race. */
const LIKELY = 0.9
const SURE = 0.99
/** In ms: many a doubt settles by itself. */
const PATIENCE = 60_000
/** Nobody reads more on the way. */
const MOST_CHOICES = 6
/** So many times likelier a place must be to take that of another. */
const FAMILIAR = 4

export const atStart = (at: number): Progress => ({
  ...UNKNOWN_PACE,
  at,
  guesses: [{ metre: 0, runs: 0, rests: 1 }],
})

const weightOf = ({ runs, rests }: Guess) => runs + rests
const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0)

/** Somebody is seen somewhere. */
export function advance(before: Progress, { at, ...here }: Sighting, course: Measure): Progress {
  const { places, step, length, extent } = course
  // Phones also set their clocks back.
  const seconds = Math.abs(at - before.at) / 1000
  if (!seconds || before.seen?.heardAt === here.heardAt) return before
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
  const guesses = [...found.values()]
    .map(({ metre, runs, rests }) => ({ metre, runs: runs / total, rests: rests / total }))
    .filter(guess => weightOf(guess) > 1e-4)
  const running = sum(guesses.map(({ runs }) => runs))
  const isWatched = seconds <= 60 && running > LIKELY
  return {
    ...before,
    ...(isWatched && learnPace(before, seconds, advanced / total / running)),
    seen: here,
    at,
    guesses,
    doubtedFrom: isClear(guesses, course, isAsked(before)) ? undefined : (before.doubtedFrom ?? at),
  }
}

/** The places where somebody may be, the likeliest first. The finish is one of its own. */
function placesOf(guesses: readonly Guess[], { length }: Measure) {
  const places: { metre: number; weight: number }[] = []
  for (const guess of [...guesses].sort((one, other) => weightOf(other) - weightOf(one))) {
    const isHere = ({ metre }: { metre: number }) =>
      metre === guess.metre || (Math.max(metre, guess.metre) < length && Math.abs(metre - guess.metre) < ONE_PLACE)
    const place = places.find(isHere)
    if (place) place.weight += weightOf(guess)
    else places.push({ metre: guess.metre, weight: weightOf(guess) })
  }
  return places.sort((one, other) => other.weight - one.weight)
}

const finishOf = (guesses: readonly Guess[], { length }: Measure) =>
  sum(guesses.filter(({ metre }) => metre === length).map(weightOf))

const isAsked = ({ at, doubtedFrom = Infinity }: Progress) => at - doubtedFrom >= PATIENCE

/** Whoever rests at a finish that they were asked about has not run there meanwhile: that only they can tell. */
function isClear(guesses: readonly Guess[], course: Measure, asked: boolean) {
  const finish = finishOf(guesses, course)
  return finish > SURE ? !asked : finish < 1 - LIKELY && placesOf(guesses, course)[0]!.weight > LIKELY
}

export const hasFinished = ({ guesses, doubtedFrom }: Progress, course: Measure) =>
  !doubtedFrom && finishOf(guesses, course) > SURE

/** How many metres somebody has most likely covered. They have finished only when that is sure. */
export function coveredBy(progress: Progress, course: Measure) {
  if (hasFinished(progress, course)) return course.length
  const onTheWay = placesOf(progress.guesses, course).find(({ metre }) => metre < course.length)
  return onTheWay?.metre ?? course.length - AT_FINISH
}

/**
 * Where somebody may be who has to say it themselves, as neither time nor place can tell, in metres. What they are being
 * offered already moves on with them, and stays before their eyes.
 */
export function choicesOf(progress: Progress, course: Measure, offered: readonly number[] = []) {
  if (!isAsked(progress)) return []
  const isOffered = (metre: number) => offered.some(before => Math.abs(metre - before) < ONE_PLACE)
  const places = placesOf(progress.guesses, course).map(({ metre, weight }) => ({
    metre,
    weight: isOffered(metre) ? weight * FAMILIAR : weight,
  }))
  const likeliest = places.sort((one, other) => other.weight - one.weight).slice(0, MOST_CHOICES)
  return likeliest.map(({ metre }) => metre).sort((one, other) => one - other)
}

/** They have said where they are. */
export const settle = (progress: Progress, metre: number): Progress => ({
  ...progress,
  guesses: [{ metre, runs: 0.5, rests: 0.5 }],
  doubtedFrom: undefined,
})

/** Whether somebody is far from all that may lie before them, and not at the medals. */
export function isAstray({ guesses }: Progress, here: Place, course: Measure) {
  const { places, step } = course
  const covered = Math.min(...guesses.map(({ metre }) => metre))
  const distance = distanceFrom(here)
  return (
    finishOf(guesses, course) < 1 - LIKELY &&
    places.slice(Math.round(covered / step)).every(place => distance(place) > ASTRAY)
  )
}
