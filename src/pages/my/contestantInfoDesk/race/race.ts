import { readStorage, removeStorage, writeStorage } from '@/platform/storage'
import type { Place, RaceSpot } from './course'

/** The race of a runner, as the desk gets it. */
export interface GameData {
  match_id: number | string
  batch_id: number | string
  /** Of the runner in this race. */
  player_id: number | string
  /** In kilometres. */
  distance: number | string
  /** One of `STATUS`, or not begun. */
  game_status: number | string
}
export const STATUS = { rollCall: 1, running: 3, over: 4 }
export const isStatus = (status: unknown, name: keyof typeof STATUS) => Number(status) === STATUS[name]

/** What the phone keeps of a race while it is run, by the names of its storage. */
interface Kept {
  gameData: GameData
  game_status: number | string
  matchDist: number | string
  /** Fine points of the course: all, and those not yet passed. */
  allPoint: Place[]
  routeLine: Place[]
  /** Spots not yet told of. */
  spot: { spot: RaceSpot[]; match_id: number | string }
  /** In kilometres, with two decimals. */
  distanceNum: string
  speed: string
  consume: number
  lift: Lift
  raceClock: Heard
  /** When the phone began to follow the runner (ms). */
  followedFrom: number
  isQuit: true
  /** Where any screen of a race has last seen the runner, and when (ms). */
  lastPlace: Place & { address: string; at: number }
  /** Whose figures these are. */
  racePlayer: number | string
}
/** Metres up and down. */
export interface Lift {
  up: number
  down: number
}
/** The race time as the servers told it, and when (ms). */
export interface Heard {
  hour: number | string
  minute: number | string
  second: number | string
  at: number
}

export const race = {
  read: <Name extends keyof Kept>(name: Name) => readStorage<Kept[Name]>(name),
  write: <Name extends keyof Kept>(name: Name, value: Kept[Name] | undefined) => writeStorage(name, value),
}

const FIGURES = [
  'routeLine',
  'allPoint',
  'lift',
  'isQuit',
  'distanceNum',
  'speed',
  'consume',
  'raceClock',
  'followedFrom',
] as const

/** The next race begins at 0, and whoever left the last one may run it. */
export const forgetFigures = () => FIGURES.forEach(removeStorage)

/** From here on the pages of a race show this one. What another runner has reached, or the same in another race, goes. */
export function enterRace(gameData: GameData) {
  const { player_id, distance, game_status } = gameData
  const owner = race.read('racePlayer')
  if (owner !== undefined && String(owner) !== String(player_id)) {
    forgetFigures()
    removeStorage('spot')
  }
  for (const [name, value] of Object.entries({ gameData, game_status, matchDist: distance, racePlayer: player_id }))
    writeStorage(name, value)
}

const isFollowed = ({ player_id }: GameData) => String(race.read('racePlayer')) === String(player_id)

/** The phone has followed this runner to the end of the race. */
export const hasCovered = (gameData: GameData) =>
  isFollowed(gameData) && race.read('distanceNum') === Number(gameData.distance).toFixed(2)

/** This runner has left the race with this phone. */
export const hasLeft = (gameData: GameData) => isFollowed(gameData) && !!race.read('isQuit')
