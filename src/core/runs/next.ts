import type { Page } from '@/platform/pages'
import { settleRun } from './unfinished'
import { takeUpWorkout } from './workout'

/**
 * Wherever a run begins, of whatever kind, what the app was closed over comes first. Answers whether the new one may begin:
 * whoever goes on with an earlier one finds that in its place.
 */
export async function mayBegin({ isOnTop, replace, back }: Page) {
  const ways = { isOnTop, open: replace, back }
  return !(await settleRun(ways)) && !(await takeUpWorkout(ways))
}
