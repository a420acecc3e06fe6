import type { Fix } from '@/core/runs/stored'
import { offset, type Point } from '@/ui/maps/geometry'

/** In m/s; on foot nobody is faster for long. */
const FASTEST = 8
/** Whoever is too fast so many times in a row sits in something. */
const RIDING = 4
/** No step to the next mark is shorter or longer, in metres. */
const SHORTEST = 15
const LONGEST = 40
/** The sharpest turn that counts in full, in radians: receivers of people who stand still turn round and round. */
const SHARPEST = 2
/** A receiver that drifts turns nobody further, in radians. */
const SWERVE = 0.6

/**
 * Measures how far somebody ran. A receiver trembles, which would add up to kilometres that nobody ran, so the way is
 * measured between marks: the more it trembles, the more positions make a mark, and the farther apart marks lie.
 * Nothing counts that no runner can do, and nothing before the first position of a stretch.
 */
export function createMeter() {
  let metres = 0
  /** With the way since the latest mark; a runner who turns round loses nothing. */
  let shown = 0
  let mark: Fix | undefined
  let place: Fix | undefined
  let heading: number | undefined
  let lastTurn = 0
  let fast = 0
  let recent: Fix[] = []
  /** Squared, in m². */
  let trembling = 9

  function start() {
    metres += sinceMark()
    mark = undefined
    heading = undefined
    lastTurn = 0
    fast = 0
    recent = []
  }

  function sinceMark() {
    if (!mark || !place || fast >= RIDING) return 0
    const way = Math.hypot(...offset(mark, place))
    return way < SHORTEST / 2 || way > FASTEST * (place.at - mark.at) ? 0 : way
  }

  /** How far the middle one of three positions lies beside where even running would have put it. */
  function feel() {
    const [before, middle, last] = recent.slice(-3)
    if (!last || last.at - before.at > 15) return
    const part = (middle.at - before.at) / (last.at - before.at || 1)
    const [east, north] = offset(before, last)
    const [right, up] = offset(before, middle)
    const square = ((right - part * east) ** 2 + (up - part * north) ** 2) / 3
    trembling += (Math.min(square, 100) - trembling) * 0.03
  }

  /** Takes the way to a new mark, once that is far enough. */
  function measure(from: Fix, to: Fix, least: number) {
    const [east, north] = offset(from, to)
    const way = Math.hypot(east, north)
    if (way < least) return false
    if (way > FASTEST * (to.at - from.at)) {
      fast++
      return true
    }
    const direction = Math.atan2(north, east)
    const turn = heading === undefined ? 0 : between(turned(direction - heading), SHARPEST)
    // The straight way between two marks cuts the corner between them, and one that drifts to and fro is too long.
    const drift = Math.min(between(turn, SWERVE) * between(lastTurn, SWERVE), 0)
    if (fast < RIDING) metres += way * (1 + turn ** 2 / 12 + drift * 0.4)
    heading = direction
    lastTurn = turn
    fast = 0
    return true
  }

  return {
    /** Takes the next position and answers where its runner is, as far as one can tell. */
    add(fix: Fix): Point {
      if (fix.starts) start()
      recent = [...recent.slice(-9), fix]
      feel()
      const tremor = Math.sqrt(trembling)
      const here = middleOf(recent.filter(({ at }) => fix.at - at < Math.min(1.2 * tremor, 8) || at === fix.at))
      if (!mark || measure(mark, here, Math.min(Math.max(6 * tremor, SHORTEST), LONGEST))) mark = here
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
