import { isReactive } from 'vue'
import { formatDate, timeToTimestamp } from '@/core/values/dates'
import { parseRecord } from '@/core/api/records'
import { LAST_RACE_KEY } from '@/core/storage-keys'
import { readRecord, useDraft, usePage } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'
import type { RaceSpot, RaceCourse } from './course'
import type { Progress, Sighting } from './progress'

/** Default values of a race, as the servers send it to a runner. */
export const BLANK_RACE = {
  match_id: 0,
  match_title: '',
  batch_id: 0,
  /** Id of the runner in this race. */
  player_id: 0,
  /** In kilometres. */
  distance: 0,
  /** One of `RACE_STATUS`; with any other number, the race hasn't begun. */
  game_status: 0,
  game_start_time: '',
}
export type GameData = typeof BLANK_RACE
export const RACE_STATUS = { rollCall: 1, running: 3, over: 4 }
export const isStatus = (status: unknown, name: keyof typeof RACE_STATUS) => Number(status) === RACE_STATUS[name]

/** Whether a race has begun, by its status from the servers or by its start time. */
export const hasBegun = ({ game_status, game_start_time }: GameData) =>
  Number(game_status) >= RACE_STATUS.running || (!!game_start_time && timeToTimestamp(game_start_time) <= Date.now())

/** What the phone stores of a race, by storage key. */
interface StoredValues {
  /** The course, as last loaded from the servers. */
  route: RaceCourse
  progress: Progress
  /** Positions from before the course was loaded. They count towards the distance as soon as it is loaded. */
  sightings: Sighting[]
  /** Spots of the course that are still to be announced. */
  spot: RaceSpot[]
  /** In kilometres, with two decimals. */
  distanceNum: string
  speed: string
  consume: number
  lift: ElevationChange
  raceClock: RaceTime
  /** When the runner last said that they have not finished (ms). */
  notYetAt: number
  /** When this runner's race ended, finished or not (ms). */
  endedAt: number
  isQuit: true
}
/** Metres climbed and descended. */
export interface ElevationChange {
  up: number
  down: number
}
/** The race time at the moment `at` (ms). */
export interface RaceTime {
  hour: number | string
  minute: number | string
  second: number | string
  at: number
}

const FIGURE_KEYS = [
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

const fullDistance = ({ distance }: GameData) => Number(distance).toFixed(2)
const dayOf = ({ game_start_time }: GameData) => formatDate(timeToTimestamp(game_start_time), 'yyyy-MM-dd')

/**
 * A runner's race, with what the phone stores of it: separately for each race, runner and day. So a race that was moved
 * to another day begins anew; only a runner who has quit stays out.
 */
export function raceOf(data: GameData) {
  const runner = `${data.match_id}/${data.player_id}`
  const key = (name: keyof StoredValues) => `${name}${name === 'isQuit' ? '' : ` ${dayOf(data)}`} ${runner}`
  /**
   * Reads a value that an older version of the app stored under a key without the day. Only used if the runner finished
   * after the start of this race.
   */
  const earlier = <Name extends keyof StoredValues>(name: Name) => readStorage<StoredValues[Name]>(`${name} ${runner}`)
  const hadFinished = () =>
    earlier('distanceNum') === fullDistance(data) && (earlier('endedAt') ?? 0) > timeToTimestamp(data.game_start_time)
  const race = {
    data,
    read: <Name extends keyof StoredValues>(name: Name) =>
      readStorage<StoredValues[Name]>(key(name)) ?? (hadFinished() ? earlier(name) : undefined),
    write: <Name extends keyof StoredValues>(name: Name, value: StoredValues[Name] | undefined) =>
      writeStorage(key(name), value),
    /** Deletes all that was measured, and also that the runner has quit: they may run the race again. */
    forgetFigures: () => FIGURE_KEYS.forEach(name => race.write(name, undefined)),
    /** Whether the runner has covered the whole distance. */
    hasCovered: () => Number(data.distance) > 0 && race.read('distanceNum') === fullDistance(data),
    /**
     * Stores that the runner has finished. Called when the servers report it, as another phone may have measured the
     * race.
     */
    takeFinish: () => race.write('distanceNum', fullDistance(data)),
    /** Whether the runner has quit the race on this phone. */
    hasLeft: () => !!race.read('isQuit'),
    /** Third argument of `open`, so that the opened page shows this race. */
    handed: { gameData: data },
  }
  return race
}
export type Race = ReturnType<typeof raceOf>

/** Text that says why the race has ended for the runner: quit, finished, or over for everybody. Empty if it hasn't. */
export function endReasonOf(race: Race) {
  if (race.hasLeft()) return '已退赛'
  if (race.hasCovered()) return '已完赛'
  return isStatus(race.data.game_status, 'over') ? '比赛已结束' : ''
}

/**
 * The race of the calling page and its sub-windows: the race that was passed to the page or, if it was opened by its
 * address, the race that `playerService` showed last.
 */
export function useRace(): Race {
  const { handed, kept } = usePage()
  if (isReactive(kept.race)) return raceOf(kept.race as GameData)
  const given = readRecord<GameData>(handed.gameData) ?? readStorage<GameData>(LAST_RACE_KEY)
  return raceOf(useDraft(parseRecord(given ?? {}, BLANK_RACE), 'race'))
}
