import type { User } from '@/core/session/session'

/** The goal of a workout, in the form that the server and the page need. */
export interface WorkoutGoal {
  /** Kind of the goal: 0 none, 1 a distance, 2 a time. */
  targetKey: 0 | 1 | 2
  /** Value of the goal: kilometres for a distance, seconds for a time. */
  targetTime: number | ''
  targetValue: string
}

export const NO_GOAL: WorkoutGoal = { targetKey: 0, targetTime: '', targetValue: '' }

/** The goal that the user has chosen, if any. If both a distance and a time are set, the distance is the goal. */
export function readGoal(chosen?: User['sportCustom']): WorkoutGoal | undefined {
  const distance = Number(chosen?.distance ?? NaN)
  if (distance > 0) return { targetKey: 1, targetTime: distance, targetValue: String(distance) }
  const minutes = Number(chosen?.minutes ?? NaN)
  if (minutes > 0) return { targetKey: 2, targetTime: minutes * 60, targetValue: `${minutes}:00` }
  return undefined
}

/** How much of the goal is reached, from 0 to 1. */
export function reachedFraction({ targetKey, targetTime }: WorkoutGoal, kilometres: number, seconds: number) {
  const done = targetKey === 1 ? kilometres : targetKey === 2 ? seconds : 0
  return Math.min(done / (Number(targetTime) || 1), 1)
}
