import { ask } from '@/platform/dialogs'
import type { Page } from '@/platform/pages'
import { askToContinueRun } from '../runs/unfinished'
import { offerToResumeWorkout } from './workout'

/**
 * Question to a user who is already recording in another window: the servers would mix up the distances of both runs.
 */
const RECORDING_ELSEWHERE = {
  content: '还有一次运动正在记录。两边同时记录，距离会不准。',
  confirmText: '仍要开始',
  cancelText: '先不开始',
}

/**
 * Settles earlier workouts before a new one begins: one that another window records, and those that were not ended.
 * Returns whether the new workout may begin. If the user continues an earlier one instead, the page of that one
 * replaces this page.
 */
export async function settleEarlierWorkouts({ isOnTop, replace, back }: Page, isAlone: () => Promise<boolean>) {
  if (!(await isAlone()) && isOnTop() && !(await ask(RECORDING_ELSEWHERE))) {
    back()
    return false
  }
  const navigation = { isOnTop, open: replace }
  return !(await askToContinueRun(navigation)) && !(await offerToResumeWorkout(navigation))
}
