import type { User } from '@/core/session'

/** What somebody wants to reach, as the server and the screen take it. */
export interface Goal {
  /** 0 none, 1 a distance, 2 a time. */
  targetKey: 0 | 1 | 2
  /** Kilometres or seconds. */
  targetTime: number | ''
  targetValue: string
}

export const NO_GOAL: Goal = { targetKey: 0, targetTime: '', targetValue: '' }

/** A distance wins over a time. */
export function readGoal(chosen?: User['sportCustom']): Goal | undefined {
  const distance = Number(chosen?.distance ?? NaN)
  if (distance > 0) return { targetKey: 1, targetTime: distance, targetValue: String(distance) }
  const minutes = Number(chosen?.minutes ?? NaN)
  if (minutes > 0) return { targetKey: 2, targetTime: minutes * 60, targetValue: `${minutes}:00` }
  return undefined
}

/** How much of the goal is reached, from 0 to 1. */
export function reached({ targetKey, targetTime }: Goal, kilometres: number, seconds: number) {
  const done = targetKey === 1 ? kilometres : targetKey === 2 ? seconds : 0
  return Math.min(done / (Number(targetTime) || 1), 1)
}
