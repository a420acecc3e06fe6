import { computed, ref } from 'vue'
import { isReplyLost } from '@/core/api/failures'
import { ask, closeOverlays } from '@/platform/dialogs'
import { closeOnBack, onHide, onUnload, usePage, type Page } from '@/platform/pages'

/** Makes the back key ask before it closes the page, while `isTyped` says that the user would lose what they have typed. */
export function askBeforeLoss(isTyped: () => boolean) {
  const { back } = usePage()
  const isAsking = ref(false)
  closeOnBack(computed({ get: () => isTyped() && !isAsking.value, set: leave }))
  // Once the servers have taken what the page was sending, it closes or opens the next page by itself. Then there is
  // nothing to ask.
  const stopAsking = () => isAsking.value && closeOverlays()
  onHide(stopAsking)
  onUnload(stopAsking)
  async function leave() {
    isAsking.value = true
    const question = { content: '还没有提交，离开后不再保留', confirmText: '离开', cancelText: '继续填写', stays: true }
    if (await ask(question)) back()
    else isAsking.value = false
  }
}

/** Goes back after two seconds, once the user has read the page's message. */
export async function backAfterMessage(page: Page, pages: number) {
  await new Promise(resolve => setTimeout(resolve, 2000))
  page.back(pages)
}

/**
 * For actions that remove what the page shows, such as deleting a photo. If the reply gets lost, goes back to the list,
 * where the user sees whether it has worked.
 */
export function backIfLost<Answer>(back: Page['back'], answer: Promise<Answer>) {
  const isSent = navigator.onLine
  return answer.catch((error: unknown) => {
    if (isSent && isReplyLost(error)) back()
    throw error
  })
}
