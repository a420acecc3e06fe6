import { GOAL_COUNT_KEY, GOAL_TIME_KEY } from '@/core/storage-keys'
import { readStorage } from '@/platform/storage'

/** How long or how often to do an exercise. A free session has no limit: the user ends it. */
export type SessionGoal = { kind: 'time'; seconds: number } | { kind: 'free' } | { kind: 'count'; count: number }

/** The stored goal for a kind of session, which `model` names; undefined if it is missing, invalid or zero. */
export function readGoal(model: string | undefined): SessionGoal | undefined {
  if (Number(model) === 1) return { kind: 'free' }
  if (Number(model) === 2) {
    const count = Number(readStorage(GOAL_COUNT_KEY))
    return count > 0 ? { kind: 'count', count: Math.floor(count) } : undefined
  }
  const [minutes, seconds = 0] = String(readStorage(GOAL_TIME_KEY)).split(':').map(Number)
  const whole = minutes * 60 + seconds
  return whole > 0 ? { kind: 'time', seconds: whole } : undefined
}
