import { markRaw, shallowReactive, type Component } from 'vue'
import ChoiceSheet from './ChoiceSheet.vue'
import QuestionBox from './QuestionBox.vue'
import { takeBackKey } from './pages/back-key'
import { pageStack, topPage, type Page } from './pages/stack'

export interface Toast {
  id: number
  text: string
  icon?: 'success' | 'error'
}
export interface Question {
  title?: string
  content: string
  confirmText?: string
  cancelText?: string
  /** False: there is nothing to refuse. */
  showCancel?: boolean
  /** Refusing is what most people want: that button shines. */
  stays?: boolean
  /** What is agreed to can't be undone. */
  danger?: boolean
}
/** One of several; what is closed can be read, not chosen. */
export type Choice = string | { text: string; closed: boolean }
interface BusySign {
  text: string
  page?: Page
}
/** A view that lies over everything until it is answered. */
interface Laid {
  id: number
  view: Component
  props: object
  close(answer?: unknown): void
}

/** What lies over the pages; Overlays.vue draws it. */
export const overlays = shallowReactive({
  toast: undefined as Toast | undefined,
  busy: [] as readonly BusySign[],
  laid: [] as readonly Laid[],
})

let lastId = 0
let toastTimer: ReturnType<typeof setTimeout> | undefined

/** Says something in passing. It belongs to the app: it outlives its page, and the next toast takes its place. */
export function toast(text: string, { duration = 2000, icon }: { duration?: number; icon?: Toast['icon'] } = {}) {
  if (!text) return
  clearTimeout(toastTimer)
  overlays.toast = { id: ++lastId, text, icon }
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

/** Answers whether the user agrees, and nothing when the back key closed the question. */
export const ask = (question: Question) => lay<boolean>(QuestionBox, question)

/** Lets the user choose one of the items; answers its place, or -1 when the list was closed. */
export const choose = async (items: readonly Choice[], title?: string) =>
  (await lay<number>(ChoiceSheet, { items, title })) ?? -1

/** Lays a view over everything until it emits "answer". The back key closes it, without an answer. */
export function lay<Answer>(view: Component, props: object = {}) {
  return new Promise<Answer | undefined>(resolve => {
    const close = (answer?: unknown) => {
      giveBack()
      overlays.laid = overlays.laid.filter(other => other !== laid)
      resolve(answer as Answer | undefined)
    }
    const laid: Laid = { id: ++lastId, view: markRaw(view), props, close }
    const giveBack = takeBackKey(close)
    overlays.laid = [...overlays.laid, laid]
  })
}

/**
 * The same for a view that is fetched when first wanted. Taps do nothing meanwhile: a second one would lay a second view.
 * Whoever has left the page by then is not asked any more.
 */
export async function layFetched<Answer>(fetchView: () => Promise<{ default: Component }>, props?: object) {
  const page = topPage()
  const done = busy()
  const { default: view } = await fetchView().finally(done)
  return page === topPage() ? lay<Answer>(view, props) : undefined
}

/** Closes all views that lie over the pages, without an answer. */
export const closeLaid = () => overlays.laid.forEach(({ close }) => close())
