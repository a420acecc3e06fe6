import { toast } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { usePage } from '@/platform/pages'

/**
 * Returns what to do after a form was sent: show the servers' message, close the form, and show the current task.
 * Without a message, the form is stored and sent later.
 */
export function useSent() {
  const { back } = usePage()
  return (words = '网络不好，已保存到手机，联网后自动提交') => {
    toast(words)
    back()
    events.emit('tabStatus', 0)
  }
}
