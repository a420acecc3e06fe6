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
  /** The distance up to `mark`, in metres. */
  marked: number
  /**
   * Where the straight line begins that is measured next: at the end of the last one. At the start, after a pause and
   * after a wrong position, it is the runner's position.
   */
  mark?: Place
  /** Direction of the line that ended at `mark`, in radians; undefined if none did. */
  heading?: number
  turn: number
  /** Time from the start to the latest position, without the pauses. */
  seconds: number
  /** Positions of the last minute, for the current pace. */
  recent: { metres: number; seconds: number }[]
  /** The latest position that was far enough from the one before. */
  last?: { place: Place; seconds: number }
  /** When the latest position arrived, in milliseconds. */
  heard?: number
}

export const startTracking = (weight: number): TrackedWorkout => ({
  weight,
  track: [],
  metres: 0,
  marked: 0,
  turn: 0,
  seconds: 0,
  recent: [],
})

/** Shorter moves are ignored: GPS always drifts by some metres, which would add up to kilometres. */
const MIN_MOVE_M = 5
/** The distance is measured in straight lines of at least this length, so that the drift of GPS hardly adds to it. */
const MARK_DISTANCE_M = 15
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
export function addPosition(underway: TrackedWorkout, { place, seconds, goal }: PositionSample, now = Date.now()) {
  const before = { kilometres: underway.metres / 1000, seconds: underway.seconds }
  const { last, heard = now } = underway
  const moved = last ? metresBetween(last.place, place) : 0
  const speed = moved / Math.max(seconds - (last?.seconds ?? 0), 1)
  const usual = underway.metres ? underway.metres / underway.seconds : MAX_METRES_PER_SECOND
  const isBehind = (now - heard) / 1000 - (seconds - underway.seconds) > MIN_PAUSE_SECONDS
  const isAfterPause = isBehind && speed > PAUSE_SPEED_FACTOR * usual
  const counts = !last || moved >= MIN_MOVE_M || isAfterPause
  underway.seconds = seconds
  underway.heard = now
  if (counts) {
    underway.last = { place, seconds }
    // A move that is too fast comes from a wrong position. It doesn't add to the distance, and neither does a move
    // during a pause.
    if (last && !isAfterPause && speed < MAX_METRES_PER_SECOND) measure(underway, place)
    else Object.assign(underway, { marked: underway.metres, mark: place, heading: undefined, turn: 0 })
    underway.track.push(place)
    underway.recent = [...underway.recent, { metres: underway.metres, seconds }].filter(
      mark => seconds - mark.seconds < 60,
    )
  }
  const { metres, recent, weight } = underway
  const kilometres = metres / 1000
  const [from] = recent
  const [lng, lat] = counts ? place : [0, 0]
  const words = wordsFor(before, { kilometres, seconds }, goal)
  return {
    distance: Math.floor(metres / 10) / 100,
    speed:
      from && seconds - from.seconds >= 10 ? paceText((metres - from.metres) / 1000, seconds - from.seconds) : '0’00',
    kilocalorie: Math.round(kilometres * weight * 1.04),
    lat,
    lng,
    is_broadcast: Object.values(words).some(Boolean) ? 1 : 0,
    ...words,
  }
}

/** Adds the distance from `mark` to a position. If it is long enough, the position is the next `mark`. */
function measure(underway: TrackedWorkout, place: Place) {
  const { mark = place, heading, turn: before } = underway
  const moved = metresBetween(mark, place)
  underway.metres = Math.max(underway.metres, underway.marked + moved)
  if (moved < MARK_DISTANCE_M) return
  const squeeze = Math.cos((place[1] * Math.PI) / 180)
  const direction = Math.atan2(place[1] - mark[1], (place[0] - mark[0]) * squeeze)
  const turn = heading === undefined ? 0 : Math.atan2(Math.sin(direction - heading), Math.cos(direction - heading))
  // A turn adds up to 13 m, as straight lines cut off bends. Two turns in opposite directions reduce the distance: they
  // come from a receiver that drifts, which makes the distance too long.
  const bend = 1.3 * turn ** 2
  const drift = before * turn < 0 ? Math.min(Math.abs(before), 0.6) * Math.min(Math.abs(turn), 0.6) * 0.4 : 0
  underway.marked += moved * (1 - drift) + bend
  underway.metres = Math.max(underway.metres, underway.marked)
  Object.assign(underway, { mark: place, heading: direction, turn })
}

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
