import { randomInt } from 'node:crypto'
import { distance, placeOf, roads, type Place, type Point } from '../../map/ground'
import { inDays } from '../dates'
import { recordsOfPeople } from '../records'
import { sampleUsers, type Person } from '../people/people'

/** 2 run, 3 walk, 4 ride. */
export type WorkoutKindNumber = 2 | 3 | 4

export interface Workout {
  /** Whoever knows this id can see the track. So only the owner gets the id, and it is random. */
  id: number
  /** Id of the person who did the workout. */
  person: number
  title: string
  kind: WorkoutKindNumber
  kilometres: number
  seconds: number
  calories: number
  pace: string
  track: Place[]
  ended: Date
}

const KIND_NAMES: Record<WorkoutKindNumber, string> = { 2: '跑步', 3: '徒步', 4: '骑行' }

/** Minutes and seconds for a kilometre, as runners write them. */
export const paceText = (kilometres: number, seconds: number) => {
  const pace = kilometres > 0 ? Math.round(seconds / kilometres) : 0
  return `${Math.floor(pace / 60)}’${String(pace % 60).padStart(2, '0')}`
}

/** Makes a track along a road. It turns back at each end of the road, until it is long enough. */
function trackAlong(name: string, metres: number, start: number): Place[] {
  const { line } = roads.find(road => road.name === name)!
  const track: Point[] = [line[start]!]
  for (let at = start, gone = 0, step = 1; gone < metres;) {
    if (!line[at + step]) step = -step
    gone += distance(line[at]!, line[at + step]!)
    track.push(line[(at += step)]!)
  }
  return track.map(placeOf)
}

export const workouts = recordsOfPeople<Workout>()

export function addWorkout(workout: Omit<Workout, 'id'>) {
  const added = { ...workout, id: randomInt(2 ** 47) }
  workouts.push(added)
  return added
}

/** Adds a sample workout. `pace` is in seconds for a kilometre, and `start` the index of a point of the road. */
export function addSampleWorkout(
  person: Person,
  kind: WorkoutKindNumber,
  road: string,
  { km, pace, start, ended }: { km: number; pace: number; start: number; ended: Date },
) {
  const kilometres = Math.round(km * 100) / 100
  const seconds = Math.round(kilometres * pace)
  return addWorkout({
    person: person.id,
    title: `户外${KIND_NAMES[kind]} ${kilometres.toFixed(2)}公里`,
    kind,
    kilometres,
    seconds,
    calories: Math.round(kilometres * person.weight * (kind === 4 ? 0.4 : 1.04)),
    pace: `${paceText(kilometres, seconds)}’’`,
    track: trackAlong(road, kilometres * 1000, start),
    ended,
  })
}

/** Adds sample workouts of a person, with `every` days between them. */
export function addSampleWorkouts(
  person: Person,
  kind: WorkoutKindNumber,
  road: string,
  { every = 3, times = 12, km = 8, pace = 340, before = 0 },
) {
  for (let time = times; time > 0; time--)
    addSampleWorkout(person, kind, road, {
      km: km * (1 + 0.35 * Math.sin(time * 2.4)),
      pace: pace * (1 + 0.04 * Math.cos(time)),
      start: time * 3,
      ended: inDays(-before - time * every, '7:40'),
    })
}

const { qing, zhe, man, ye, gu, zhou } = sampleUsers
addSampleWorkouts(qing, 2, '鸢江北岸绿道', { times: 40, km: 8.2 })
// Older workouts, with two half marathons among them.
addSampleWorkouts(qing, 2, '鸢江南岸绿道', { every: 7, times: 34, km: 9, before: 120 })
addSampleWorkouts(qing, 2, '望潮大道', { every: 97, times: 1, km: 17.1 })
addSampleWorkouts(qing, 2, '望潮大道', { every: 216, times: 1, km: 17.2, pace: 352 })
addSampleWorkouts(qing, 3, '澄湖环道', { every: 14, times: 6, km: 7, pace: 780 })
addSampleWorkouts(qing, 4, '鸢江南路', { every: 21, times: 4, km: 18, pace: 190 })
addSampleWorkouts(zhe, 2, '鸢江南岸绿道', { every: 1, times: 30, km: 10, pace: 285 })
addSampleWorkouts(man, 2, '澄湖环道', { every: 2, times: 20, km: 11, pace: 372 })
addSampleWorkouts(ye, 3, '栖云山步道', { every: 5, times: 14, km: 9, pace: 900 })
addSampleWorkouts(gu, 4, '环城路', { every: 3, times: 18, km: 26, pace: 165 })
addSampleWorkouts(zhou, 3, '鸢江北岸绿道', { every: 1, times: 30, km: 6, pace: 720 })
