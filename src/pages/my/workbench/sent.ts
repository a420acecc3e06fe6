import { toast } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { usePage } from '@/platform/pages'

/** A form that was sent closes, and the workbench shows the task in hand. Without words it waits for a network. */
export function useSent() {
  const { back } = usePage()
  return (words = '网络不好，已保存到手机，联网后自动提交') => {
    toast(words)
    back()
    events.emit('tabStatus', 0)
  }
}
