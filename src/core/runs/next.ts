import { ask } from '@/platform/dialogs'
import type { Page } from '@/platform/pages'
import { settleRun } from './unfinished'
import { takeUpWorkout } from './workout'

/** Asked while another window records: each would add its way to that of the other. */
const ELSEWHERE = {
  content: '还有一次运动正在记录。两边同时记录，距离会不准。',
  confirmText: '仍要开始',
  cancelText: '先不开始',
}

/**
 * Wherever a run begins, of whatever kind, what another window records and what the app was closed over comes first.
 * Answers whether the new one may begin: whoever goes on with an earlier one finds that in its place.
 */
export async function mayBegin({ isOnTop, replace, back }: Page, isAlone: () => Promise<boolean>) {
  if (!(await isAlone()) && isOnTop() && !(await ask(ELSEWHERE))) {
    back()
    return false
  }
  const ways = { isOnTop, open: replace }
  return !(await settleRun(ways)) && !(await takeUpWorkout(ways))
}
