import type { Fix } from '@/core/runs/stored'
import type { Point } from '@/ui/runs/track'
import { offset } from '@/ui/maps/geometry'

/** In m/s; on foot nobody is faster for long. */
const FASTEST = 8
/** Whoever is too fast so many times in a row sits in something. */
const RIDING = 4
/** No step to the next mark is shorter or longer, in metres. */
const SHORTEST = 15
const LONGEST = 40

/**
 * Measures how far somebody ran. A receiver trembles, which would add up to kilometres that nobody ran, so the way is
 * measured between marks: the more it trembles, the more positions make a mark, and the farther apart marks lie.
 * Nothing counts that no runner can do, and nothing before the first position of a stretch.
 */
export function createMeter() {
  let metres = 0
  let mark: Fix | undefined
  let heading: number | undefined
  let fast = 0
  let recent: Fix[] = []
  /** Squared, in m². */
  let trembling = 9

  function start() {
    const last = recent.at(-1)
    // What was left of the way to the next mark.
    if (mark && last) measure(mark, last, SHORTEST / 2)
    mark = undefined
    heading = undefined
    fast = 0
    recent = []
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

  function measure(from: Fix, to: Fix, least: number) {
    const [east, north] = offset(from, to)
    const way = Math.hypot(east, north)
    if (way < least) return false
    if (way > FASTEST * (to.at - from.at)) {
      fast++
      return true
    }
    const direction = Math.atan2(north, east)
    // The straight way between two marks cuts the corner between them.
    const turn = heading === undefined ? 0 : Math.min(Math.abs(turned(direction - heading)), Math.PI / 2)
    if (fast < RIDING) metres += way * (1 + turn ** 2 / 16)
    heading = direction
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
      return here
    },
    get metres() {
      return metres
    },
  }
}

const turned = (angle: number) => Math.atan2(Math.sin(angle), Math.cos(angle))

function middleOf(fixes: Fix[]): Fix {
  const mean = (name: 'latitude' | 'longitude' | 'at') => fixes.reduce((sum, fix) => sum + fix[name], 0) / fixes.length
  return { ...fixes.at(-1)!, latitude: mean('latitude'), longitude: mean('longitude'), at: mean('at') }
}
