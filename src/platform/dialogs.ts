import { shallowReactive } from 'vue'
import { holdBack, pageStack, topPage, type Page } from './pages/stack'

export interface Toast {
  text: string
  icon?: 'success' | 'error'
}
export interface Question {
  title?: string
  content: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
}
interface BusySign {
  text: string
  page?: Page
}
/** A dialog or a list of choices that waits for its answer. */
export interface Asked {
  id: number
  question?: Question
  title?: string
  items: string[]
  answer(value: number): void
}

/** What lies over the pages; Overlays.vue draws it. */
export const overlays = shallowReactive({
  toast: undefined as Toast | undefined,
  busy: [] as readonly BusySign[],
  asked: [] as readonly Asked[],
})

let toastTimer: ReturnType<typeof setTimeout> | undefined

/** Says something in passing. It belongs to the app: it outlives its page, and the next toast takes its place. */
export function toast(text: string, { duration = 2000, icon }: { duration?: number; icon?: Toast['icon'] } = {}) {
  clearTimeout(toastTimer)
  if (!text) return
  overlays.toast = { text, icon }
  toastTimer = setTimeout(() => (overlays.toast = undefined), duration)
}

/** Shows a sign of waiting that takes every tap. Call the answer on every outcome; it ends with its page at the latest. */
export function busy(text = '') {
  const sign: BusySign = { text, page: topPage() }
  overlays.busy = [...overlays.busy, sign]
  return () => {
    overlays.busy = overlays.busy.filter(other => other !== sign)
  }
}

/** The sign to be seen: the latest whose page is still open. */
export const busySign = () => overlays.busy.findLast(({ page }) => !page || pageStack.value.includes(page))

/** Answers true when the user agrees; the back key means no. */
export async function ask(question: Question) {
  return (await wait({ question, items: [] })) === 1
}

/** Lets the user choose one of the items; answers its place, or -1 when the list was closed. */
export const choose = (items: string[], title?: string) => wait({ items, title })

let lastId = 0

function wait(asked: Omit<Asked, 'id' | 'answer'>) {
  return new Promise<number>(resolve => {
    const answer = (value: number) => {
      giveBack()
      overlays.asked = overlays.asked.filter(other => other !== entry)
      resolve(value)
    }
    const entry = { ...asked, id: ++lastId, answer }
    const giveBack = holdBack(() => answer(-1))
    overlays.asked = [...overlays.asked, entry]
  })
}
