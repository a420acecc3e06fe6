import { markRaw, shallowReactive, type Component } from 'vue'
import ChoiceSheet from './ChoiceSheet.vue'
import ConfirmDialog from './ConfirmDialog.vue'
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
  /** False if the user can't refuse: then there is only one button. */
  showCancel?: boolean
  /** Whether the button to refuse is the prominent one, as most users want to refuse. */
  stays?: boolean
  /** Whether agreeing has an effect that can't be undone. */
  danger?: boolean
}
/** An item of a list. A `closed` one is shown, but can't be chosen. */
export type Choice = string | { text: string; closed: boolean }
interface BusySign {
  text: string
  page?: Page
}
/** A view that covers the whole app until the user answers it. */
interface Overlay {
  id: number
  view: Component
  props: object
  close(answer?: unknown): void
}

/** The toast, the loading indicators and the views that are shown over the pages. Overlays.vue draws them. */
export const overlays = shallowReactive({
  toast: undefined as Toast | undefined,
  busy: [] as readonly BusySign[],
  shown: [] as readonly Overlay[],
})

let lastId = 0
let toastTimer: ReturnType<typeof setTimeout> | undefined

/** Shows a short message for a moment. It stays visible if its page closes, and the next toast replaces it. */
export function toast(text: string, { duration = 2000, icon }: { duration?: number; icon?: Toast['icon'] } = {}) {
  if (!text) return
  clearTimeout(toastTimer)
  overlays.toast = { id: ++lastId, text, icon }
  toastTimer = setTimeout(() => (overlays.toast = undefined), duration)
}

/** Brings the toast, if there is one, above the overlay that was opened last. Otherwise, that overlay covers it. */
export function raiseToast() {
  if (overlays.toast) overlays.toast = { ...overlays.toast, id: ++lastId }
}

/**
 * Shows a loading indicator and blocks all taps, until the returned function is called or the page closes. Call the
 * function after a failure, too.
 */
export function busy(text = '') {
  const sign: BusySign = { text, page: topPage() }
  overlays.busy = [...overlays.busy, sign]
  return () => {
    overlays.busy = overlays.busy.filter(other => other !== sign)
  }
}

/** The loading indicator to show: the latest one whose page is still open. */
export const busySign = () => overlays.busy.findLast(({ page }) => !page || pageStack.value.includes(page))

/** Asks the user a question. Returns whether they agree, or undefined if the back key closed it. */
export const ask = (question: Question) => openOverlay<boolean>(ConfirmDialog, question)

/** Lets the user choose an item. Returns its index, or -1 if the list was closed. */
export const choose = async (items: readonly Choice[], title?: string) =>
  (await openOverlay<number>(ChoiceSheet, { items, title })) ?? -1

/** Shows a view over the whole app until it emits "answer", and returns that; undefined if the back key closed it. */
export function openOverlay<Answer>(view: Component, props: object = {}) {
  return new Promise<Answer | undefined>(resolve => {
    const close = (answer?: unknown) => {
      giveBack()
      overlays.shown = overlays.shown.filter(other => other !== overlay)
      resolve(answer as Answer | undefined)
    }
    const overlay: Overlay = { id: ++lastId, view: markRaw(view), props, close }
    const giveBack = takeBackKey(close)
    overlays.shown = [...overlays.shown, overlay]
  })
}

/**
 * Loads a view and shows it over the whole app, like `openOverlay`, unless the user has left the page by then. Blocks
 * taps while the view loads, as a second tap would open a second view.
 */
export async function openLazyOverlay<Answer>(fetchView: () => Promise<{ default: Component }>, props?: object) {
  const page = topPage()
  const done = busy()
  const { default: view } = await fetchView().finally(done)
  return page === topPage() ? openOverlay<Answer>(view, props) : undefined
}

/** Closes all overlays, without an answer. */
export const closeOverlays = () => overlays.shown.forEach(({ close }) => close())
