import { toast } from '@/platform/dialogs'
import { vibrate } from '@/platform/system'
import { GO_TO_POST, CHECK_IN, type DutyTask } from './task'

/**
 * Tells staff on duty about a change that they haven't made themselves. They may not be looking, so the phone vibrates.
 * If it is locked, the news waits until they are back.
 */
export function tellNews(words: string) {
  if (document.hidden) return document.addEventListener('visibilitychange', () => tellNews(words), { once: true })
  toast(words, { duration: 4000 })
  vibrate(600)
}

/** Tells the user what is new about their current task. */
export function tellTask(before: DutyTask | undefined, now: DutyTask) {
  if (!before || !Number(now.id)) return
  if (before.id !== now.id) tellNews(`新任务：${now.content}`)
  else if (before.content !== now.content) tellNews(`任务有变化：${now.content}`)
  else if (Number(before.buttonStatus) === GO_TO_POST && Number(now.buttonStatus) === CHECK_IN)
    tellNews('您已到达，可以签到了')
}
