import { trainings } from './exercises'
import { workouts, type Kind } from './workouts'

/** A workout outside or a training before the camera: what both have in common. */
export interface Effort {
  /** Of a workout outside. */
  id?: number
  title: string
  /** 1 before the camera; outside as workouts have it. */
  kind: 1 | Kind
  seconds: number
  kcal: number
  time: Date
}

/** What somebody has done since then, the newest first. */
export function effortsOf(person: number, since = -Infinity): Effort[] {
  const outside = workouts
    .filter(workout => workout.person === person)
    .map(({ id, title, kind, seconds, calories, ended }) => ({ id, title, kind, seconds, kcal: calories, time: ended }))
  const inside = trainings
    .filter(({ user }) => user === person)
    .map(({ title, seconds, kcal, time }) => ({ title, kind: 1 as const, seconds, kcal, time: new Date(time * 1000) }))
  return [...outside, ...inside]
    .filter(({ time }) => time.getTime() >= since)
    .sort((a, b) => b.time.getTime() - a.time.getTime())
}

export const sumOf = (efforts: Effort[]) => ({
  seconds: efforts.reduce((sum, { seconds }) => sum + seconds, 0),
  kcal: Math.round(efforts.reduce((sum, { kcal }) => sum + kcal, 0)),
})
