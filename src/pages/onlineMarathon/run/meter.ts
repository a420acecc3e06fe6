import type { Fix } from '@/core/runs/stored'
import { offset, type Point } from '@/ui/maps/geometry'

/** In m/s. Nobody runs faster than this for long. */
const MAX_SPEED = 8
/** After this many distances in a row that are too fast for a runner, the user is taken to be in a vehicle. */
const FAST_MARKS_OF_RIDE = 4
/** The meter measures between marks that are at least this far apart, and farther if positions tremble. */
const MIN_MARK_DISTANCE_M = 15
/** Marks that are this far apart are always accepted, however much positions tremble. */
const MAX_MARK_DISTANCE_M = 40
/** Turns count as this angle at most: if a runner stands still, positions seem to turn in all directions. */
const MAX_TURN_RAD = 2
/** Positions that drift don't cause sharper turns than this. */
const MAX_DRIFT_TURN_RAD = 0.6

/**
 * Estimates where a runner really is: at the average of the latest positions. The more positions tremble, the more of
 * them are averaged.
 */
function createSmoother() {
  let recent: Fix[] = []
  /** How much positions tremble: the square of their usual error, in m². */
  let trembling = 9

  /**
   * Updates `trembling` with the latest three positions: how far is the middle one from where a steady pace would put
   * it?
   */
  function feel() {
    const [before, middle, last] = recent.slice(-3)
    if (!last || last.at - before.at > 15) return
    const part = (middle.at - before.at) / (last.at - before.at || 1)
    const [east, north] = offset(before, last)
    const [right, up] = offset(before, middle)
    const square = ((right - part * east) ** 2 + (up - part * north) ** 2) / 3
    trembling += (Math.min(square, 100) - trembling) * 0.03
  }

  /** Adds the next position. Returns where the runner probably is, and the usual error of a position in metres. */
  return (fix: Fix) => {
    recent = fix.starts ? [fix] : [...recent.slice(-9), fix]
    feel()
    const tremor = Math.sqrt(trembling)
    const latest = recent.filter(({ at }) => fix.at - at < Math.min(1.2 * tremor, 8) || at === fix.at)
    return { here: middleOf(latest), tremor }
  }
}

/**
 * Measures how far a runner has run. Positions tremble, so the way through all of them would be too long. The meter
 * therefore measures from mark to mark. A mark is the average of several positions. The more positions tremble, the
 * farther apart the marks are. A way that is too fast for a runner doesn't count, nor does the gap before a new stretch.
 */
export function createMeter() {
  const smooth = createSmoother()
  /** Distance up to the latest mark. */
  let metres = 0
  /**
   * Distance to show: up to the latest mark, and from there to the runner. It never decreases, not even if the runner
   * turns round.
   */
  let shown = 0
  let mark: Fix | undefined
  let place: Fix | undefined
  let heading: number | undefined
  let lastTurn = 0
  /** How many distances in a row were too fast for a runner. */
  let fast = 0

  function start() {
    metres += sinceMark()
    mark = undefined
    heading = undefined
    lastTurn = 0
    fast = 0
  }

  function sinceMark() {
    if (!mark || !place || fast >= FAST_MARKS_OF_RIDE) return 0
    const way = Math.hypot(...offset(mark, place))
    return way < MIN_MARK_DISTANCE_M / 2 || way > MAX_SPEED * (place.at - mark.at) ? 0 : way
  }

  /** Adds the distance between two marks. Returns false if it is less than `least` metres. */
  function measure(from: Fix, to: Fix, least: number) {
    const [east, north] = offset(from, to)
    const way = Math.hypot(east, north)
    if (way < least) return false
    if (way > MAX_SPEED * (to.at - from.at)) {
      fast++
      return true
    }
    const direction = Math.atan2(north, east)
    const turn = heading === undefined ? 0 : between(turned(direction - heading), MAX_TURN_RAD)
    // Correct the straight line between two marks: too short in a bend, too long if positions drift to and fro.
    const drift = Math.min(between(turn, MAX_DRIFT_TURN_RAD) * between(lastTurn, MAX_DRIFT_TURN_RAD), 0)
    if (fast < FAST_MARKS_OF_RIDE) metres += way * (1 + turn ** 2 / 12 + drift * 0.4)
    heading = direction
    lastTurn = turn
    fast = 0
    return true
  }

  return {
    /** Adds the next position. Returns where the runner probably is. */
    add(fix: Fix): Point {
      if (fix.starts) start()
      const { here, tremor } = smooth(fix)
      if (!mark || measure(mark, here, Math.min(Math.max(6 * tremor, MIN_MARK_DISTANCE_M), MAX_MARK_DISTANCE_M)))
        mark = here
      place = here
      shown = Math.max(shown, metres + sinceMark())
      return here
    },
    get metres() {
      return shown
    },
  }
}

const between = (value: number, limit: number) => Math.max(-limit, Math.min(value, limit))
const turned = (angle: number) => Math.atan2(Math.sin(angle), Math.cos(angle))

function middleOf(fixes: Fix[]): Fix {
  const mean = (name: 'latitude' | 'longitude' | 'at') => fixes.reduce((sum, fix) => sum + fix[name], 0) / fixes.length
  return { ...fixes.at(-1)!, latitude: mean('latitude'), longitude: mean('longitude'), at: mean('at') }
}
