import { inDays } from '../dates'
import { exercises, trainings } from './exercises'
import { extraSampleUsers } from '../people/people'
import { workouts, type WorkoutKindNumber } from './workouts'

/** A workout outside or a training before the camera: what both have in common. */
export interface Effort {
  /** Id of the workout. Trainings before the camera have none. */
  id?: number
  title: string
  /** Name of the exercise's page. Only trainings before the camera have it. */
  jump?: string
  /** 1 for a training before the camera, or the kind of a workout outside. */
  kind: 1 | WorkoutKindNumber
  /** 0 for a training before the camera. */
  kilometres: number
  seconds: number
  kcal: number
  time: Date
}

const SAMPLE_DAYS = 30

/** By person: made-up runs of the sample users in `extraSampleUsers`. They have no track. */
const extraRuns = new Map(
  extraSampleUsers.map(({ id }, at) => {
    const every = 2 + ((at * 7) % 11)
    const times = Array.from({ length: SAMPLE_DAYS / every }, (_, time) => inDays(-time * every - (at % every), '6:20'))
    const [minutes, kcal] = [20 + ((at * 7) % 30), 110 + ((at * 37) % 190)]
    const runs = times.map(time => ({
      title: '户外跑步',
      kind: 2 as const,
      kilometres: minutes / 6,
      seconds: minutes * 60,
      kcal,
      time,
    }))
    return [id, runs]
  }),
)

/** A person's workouts outside and trainings before the camera since a time (ms), the newest first. */
export function effortsOf(person: number, since = -Infinity): Effort[] {
  const outside = workouts
    .filter(workout => workout.person === person)
    .map(({ calories: kcal, ended: time, ...workout }) => ({ ...workout, kcal, time }))
  const inside = trainings
    .filter(training => training.person === person)
    .map(({ title, project_id, seconds, kcal, time }) => ({
      title,
      jump: exercises.find(exercise => exercise.project_id === project_id)?.jump,
      kind: 1 as const,
      kilometres: 0,
      seconds,
      kcal,
      time: new Date(time * 1000),
    }))
  return [...outside, ...inside, ...(extraRuns.get(person) ?? [])]
    .filter(({ time }) => time.getTime() >= since && time.getTime() <= Date.now())
    .sort((a, b) => b.time.getTime() - a.time.getTime())
}

export const sumOf = (efforts: Effort[]) => ({
  seconds: efforts.reduce((sum, { seconds }) => sum + seconds, 0),
  kcal: Math.round(efforts.reduce((sum, { kcal }) => sum + kcal, 0)),
})
