import { toast } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { usePage } from '@/platform/pages'

/**
 * Returns the function to call after a form was sent. It shows the servers' message, closes the form, and shows the
 * current task. Without a message, it says that the form is stored and will be sent later.
 */
export function useAfterSending() {
  const { back } = usePage()
  return (words = '网络不好，已保存到手机，联网后自动提交') => {
    toast(words)
    back()
    events.emit('tabStatus', 0)
  }
}
