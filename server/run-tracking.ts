import { metresBetween, type Place } from './map/ground'
import { paceText } from './data/training/workouts'

/** One position of somebody who runs, walks or rides. */
export interface PositionSample {
  place: Place
  /** Time since the start, without the pauses. */
  seconds: number
  /** The goal in kilometres or seconds, if there is one. */
  goal?: { kilometres: number } | { seconds: number }
}

export interface TrackedWorkout {
  /** In kg. */
  weight: number
  track: Place[]
  metres: number
  /** The straight line that is being measured. Undefined until the first position arrives. */
  line?: Line
  /** Time from the start to the latest position, without the pauses. */
  seconds: number
  /** Positions of the last minute, for the current pace. */
  recent: { metres: number; seconds: number }[]
  /** The latest position that was far enough from the one before. */
  last?: { place: Place; seconds: number }
  /** When the latest position arrived, in milliseconds. */
  heard: number
}

/** The distance is measured in straight lines, each from the end of the one before. */
interface Line {
  from: Place
  /** The whole distance up to `from`, in metres. */
  before: number
  /** Direction of the line before, in radians. Undefined at the start, after a pause and after a wrong position. */
  heading?: number
  /** By how much the runner turned at the beginning of the line before, in radians. */
  turn: number
}

export const startTracking = (weight: number): TrackedWorkout => ({
  weight,
  track: [],
  metres: 0,
  seconds: 0,
  recent: [],
  heard: 0,
})

/** Shorter moves are ignored: GPS always drifts by some metres, which would add up to kilometres. */
const MIN_MOVE_M = 5
/** Lines are at least this long, so that the drift of GPS hardly adds to the distance. */
const MIN_LINE_M = 15
/** A faster move comes from a wrong position, and doesn't add to the distance. */
const MAX_METRES_PER_SECOND = 20
/** If the time of the run falls behind the real time by more than this, the run was paused or the network was away. */
const MIN_PAUSE_SECONDS = 15
/**
 * If the first move after an interruption seems more than this many times faster than usual, the runner made it during
 * a pause.
 */
const PAUSE_SPEED_FACTOR = 1.5

const spokenDuration = (seconds: number) => {
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60]
  return `${hours ? `${hours}小时` : ''}${minutes ? `${minutes}分` : ''}${seconds % 60}秒`
}

/** Adds a position. Returns the figures so far, and the texts to be spoken. */
export function addPosition(underway: TrackedWorkout, sample: PositionSample, now = Date.now()) {
  const { place, seconds, goal } = sample
  const before = { kilometres: underway.metres / 1000, seconds: underway.seconds }
  const move = moveTo(underway, sample, now)
  Object.assign(underway, { seconds, heard: now })
  if (move === 'run') measure(underway, place)
  if (move === 'jump') underway.line = { from: place, before: underway.metres, turn: 0 }
  if (move !== 'none') {
    underway.last = { place, seconds }
    underway.track.push(place)
    underway.recent = [...underway.recent, { metres: underway.metres, seconds }].filter(
      earlier => seconds - earlier.seconds < 60,
    )
  }
  const { metres, weight } = underway
  const kilometres = metres / 1000
  const [lng, lat] = move === 'none' ? [0, 0] : place
  const words = wordsFor(before, { kilometres, seconds }, goal)
  return {
    distance: Math.floor(metres / 10) / 100,
    speed: currentPace(underway),
    kilocalorie: Math.round(kilometres * weight * 1.04),
    lat,
    lng,
    is_broadcast: Object.values(words).some(Boolean) ? 1 : 0,
    ...words,
  }
}

/**
 * Tells how a runner got from the latest position to a new one. `jump`: not on the run, but during a pause, or one of
 * the two positions is wrong. The first position counts as a jump, too. `none`: the runner has hardly moved.
 */
function moveTo(underway: TrackedWorkout, { place, seconds }: PositionSample, now: number): 'run' | 'jump' | 'none' {
  const { last, heard } = underway
  if (!last) return 'jump'
  const moved = metresBetween(last.place, place)
  const speed = moved / Math.max(seconds - last.seconds, 1)
  if (speed >= MAX_METRES_PER_SECOND) return 'jump'
  const usual = underway.metres / underway.seconds || MAX_METRES_PER_SECOND
  const isBehind = (now - heard) / 1000 - (seconds - underway.seconds) > MIN_PAUSE_SECONDS
  if (isBehind && speed > PAUSE_SPEED_FACTOR * usual) return 'jump'
  return moved >= MIN_MOVE_M ? 'run' : 'none'
}

/** Adds the distance from the beginning of the line to a position. If that is far enough, the next line begins there. */
function measure(underway: TrackedWorkout, place: Place) {
  const { from, before, heading, turn: lastTurn } = underway.line!
  const moved = metresBetween(from, place)
  underway.metres = Math.max(underway.metres, before + moved)
  if (moved < MIN_LINE_M) return
  const squeeze = Math.cos((place[1] * Math.PI) / 180)
  const direction = Math.atan2(place[1] - from[1], (place[0] - from[0]) * squeeze)
  const turn = heading === undefined ? 0 : Math.atan2(Math.sin(direction - heading), Math.cos(direction - heading))
  // A turn adds up to 13 m, as straight lines cut off bends. Two turns in opposite directions reduce the distance: they
  // come from a receiver that drifts, which makes the distance too long.
  const bend = 1.3 * turn ** 2
  const drift = lastTurn * turn < 0 ? Math.min(Math.abs(lastTurn), 0.6) * Math.min(Math.abs(turn), 0.6) * 0.4 : 0
  const metres = before + moved * (1 - drift) + bend
  underway.metres = Math.max(underway.metres, metres)
  underway.line = { from: place, before: metres, heading: direction, turn }
}

/** Pace of the last minute. */
const currentPace = ({ recent: [from], metres, seconds }: TrackedWorkout) =>
  from && seconds - from.seconds >= 10 ? paceText((metres - from.metres) / 1000, seconds - from.seconds) : '0’00'

interface Reached {
  kilometres: number
  seconds: number
}

function wordsFor(before: Reached, now: Reached, goal: PositionSample['goal']) {
  const passes = (figure: keyof Reached, mark: number) => before[figure] < mark && now[figure] >= mark
  const full = Math.floor(now.kilometres)
  const isNext = full > Math.floor(before.kilometres)
  const far = goal && 'kilometres' in goal ? goal.kilometres : Infinity
  const long = goal && 'seconds' in goal ? goal.seconds : Infinity
  const tenMinutes = Math.floor(now.seconds / 600) * 600
  return {
    target_km: passes('kilometres', far) ? `恭喜您，已完成${far}公里目标。` : '',
    target_time: passes('seconds', long) ? `恭喜您，已完成${long / 60}分钟目标。` : '',
    target_km_half: passes('kilometres', far / 2) ? '距离目标已完成一半。' : '',
    km_one: isNext ? `您已运动${full}公里，` : '',
    every_km_title: isNext ? `用时${spokenDuration(now.seconds)}。` : '',
    target_time_half: passes('seconds', long / 2) ? '时间目标已完成一半。' : '',
    every_minutes:
      long < Infinity && tenMinutes && passes('seconds', tenMinutes) ? `已运动${tenMinutes / 60}分钟。` : '',
  }
}
