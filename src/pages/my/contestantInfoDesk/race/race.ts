import { isReactive } from 'vue'
import { formatDate, timeToTimestamp } from '@/core/dates'
import { take } from '@/core/records'
import { readRecord, useDraft, usePage } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'
import type { RaceSpot, Route } from './course'
import type { Progress, Sighting } from './progress'

/** The race of a runner, as the desk gets it. */
export const BLANK_RACE = {
  match_id: 0,
  match_title: '',
  batch_id: 0,
  /** Of the runner in this race. */
  player_id: 0,
  /** In kilometres. */
  distance: 0,
  /** One of `STATUS`, or not begun. */
  game_status: 0,
  game_start_time: '',
}
export type GameData = typeof BLANK_RACE
export const STATUS = { rollCall: 1, running: 3, over: 4 }
export const isStatus = (status: unknown, name: keyof typeof STATUS) => Number(status) === STATUS[name]

/** By what the servers have said of it, or by the clock. */
export const hasBegun = ({ game_status, game_start_time }: GameData) =>
  Number(game_status) >= STATUS.running || (!!game_start_time && timeToTimestamp(game_start_time) <= Date.now())

/** What the phone keeps of a race while it is run, by the names of its storage. */
interface Kept {
  /** As the servers have sent it last. */
  route: Route
  progress: Progress
  /** Where the runner was before there was a course to measure by. */
  sightings: Sighting[]
  /** Spots not yet told of. */
  spot: RaceSpot[]
  /** In kilometres, with two decimals. */
  distanceNum: string
  speed: string
  consume: number
  lift: Lift
  raceClock: RaceTime
  /** When the runner last said that they have not finished (ms). */
  notYetAt: number
  /** When this runner's race ended, finished or not (ms). */
  endedAt: number
  isQuit: true
}
/** Metres up and down. */
export interface Lift {
  up: number
  down: number
}
/** The race time as the servers told it, and when (ms). */
export interface RaceTime {
  hour: number | string
  minute: number | string
  second: number | string
  at: number
}

const FIGURES = [
  'progress',
  'sightings',
  'lift',
  'isQuit',
  'distanceNum',
  'speed',
  'consume',
  'raceClock',
  'notYetAt',
  'endedAt',
] as const

const whole = ({ distance }: GameData) => Number(distance).toFixed(2)
const dayOf = ({ game_start_time }: GameData) => formatDate(timeToTimestamp(game_start_time), 'yyyy-MM-dd')

/**
 * A race as one runner runs it. What the phone keeps of it lies apart from other races, and from other runners'; a race
 * that was moved to another day begins anew, though not for who has left it.
 */
export function raceOf(data: GameData) {
  const runner = `${data.match_id}/${data.player_id}`
  const key = (name: keyof Kept) => `${name}${name === 'isQuit' ? '' : ` ${dayOf(data)}`} ${runner}`
  /** An older app has kept no day. Whom it has seen finish on this one has finished. */
  const earlier = <Name extends keyof Kept>(name: Name) => readStorage<Kept[Name]>(`${name} ${runner}`)
  const hadFinished = () =>
    earlier('distanceNum') === whole(data) && (earlier('endedAt') ?? 0) > timeToTimestamp(data.game_start_time)
  const race = {
    data,
    read: <Name extends keyof Kept>(name: Name) =>
      readStorage<Kept[Name]>(key(name)) ?? (hadFinished() ? earlier(name) : undefined),
    write: <Name extends keyof Kept>(name: Name, value: Kept[Name] | undefined) => writeStorage(key(name), value),
    /** Whoever left the race may run it again. */
    forgetFigures: () => FIGURES.forEach(name => race.write(name, undefined)),
    /** This runner has come to the end of the race. */
    hasCovered: () => Number(data.distance) > 0 && race.read('distanceNum') === whole(data),
    /** Another phone has followed this runner to the finish. */
    takeFinish: () => race.write('distanceNum', whole(data)),
    /** This runner has left the race with this phone. */
    hasLeft: () => !!race.read('isQuit'),
    /** For `open`: the page that it opens shows this race. */
    handed: { gameData: data },
  }
  return race
}
export type Race = ReturnType<typeof raceOf>

/** Why a runner has nothing more to run, if so: finished, left, or over for everybody. */
export function endOf(race: Race) {
  if (race.hasLeft()) return '已退赛'
  if (race.hasCovered()) return '已完赛'
  return isStatus(race.data.game_status, 'over') ? '比赛已结束' : ''
}

/**
 * The race of the calling page and its sub-windows: the one that it was handed, whichever is looked at elsewhere. Who
 * comes by an address means the one that the desk has shown last.
 */
export function useRace(): Race {
  const { handed, kept } = usePage()
  if (isReactive(kept.race)) return raceOf(kept.race as GameData)
  const given = readRecord<GameData>(handed.gameData) ?? readStorage<GameData>('gameData')
  return raceOf(useDraft(take(given ?? {}, BLANK_RACE), 'race'))
}
