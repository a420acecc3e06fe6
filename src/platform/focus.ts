/**
 * Helps people who use a screen reader or the keyboard. Puts the focus where they will continue, and names new pages
 * and dialogs.
 */
import { nextTick, watch } from 'vue'
import { overlays } from './dialogs'
import { topPage, type Page } from './pages/stack'

/** Puts the focus back, as after a dialog. Never into a text field, as this would open the keyboard. */
export function restoreFocus(place: Element | null | undefined) {
  if (place instanceof HTMLElement && !place.matches('input, textarea')) place.focus({ preventScroll: true })
}

/** Puts the focus on a text, such as a title, so that a screen reader reads on from there. */
export function focusForScreenReader(place: HTMLElement) {
  place.tabIndex = -1
  restoreFocus(place)
}

/**
 * Names a dialog for screen readers: by the text before its first control, such as a question, or else by its heading.
 */
export function nameDialog(dialog: HTMLElement) {
  if (dialog.ariaLabel) return
  const words = document.createRange()
  words.selectNodeContents(dialog)
  const control = dialog.querySelector('button, a, input, textarea, [tabindex]')
  if (control) words.setEndBefore(control)
  const texts = [...words.cloneContents().querySelectorAll('*')].filter(({ children }) => !children.length)
  const said = texts.map(({ textContent }) => textContent.trim()).filter(Boolean)
  const heading = said.join(' ') || dialog.querySelector('h2, .van-picker__title')?.textContent
  if (heading) dialog.ariaLabel = heading
}

/** Resolves when the dialogs that were closed have disappeared from the screen. */
async function dialogsGone() {
  await nextTick()
  while (document.querySelector('dialog.over-leave-active')) await new Promise(requestAnimationFrame)
}

/** Finds the title of a page. Waits up to 2 seconds for its text, which may be loaded with the content. */
async function titleOf(page: HTMLElement) {
  for (let tries = 0; ; tries++) {
    const titles = [...page.querySelectorAll('h1')]
    const title = titles.find(({ textContent, children }) => textContent.trim() || children.length)
    if (title || tries === 20 || page.inert) return title ?? titles[0]
    await new Promise(resolve => setTimeout(resolve, 100))
  }
}

/**
 * Sets the window's title, and moves the focus to the page on top: to the element where the user left the page (`left`)
 * or, in a new page, to the title. If an element of the page has the focus already, it keeps it. The first page gets no
 * focus, as a screen reader has read it by now.
 */
async function focusPage(isFirst: boolean, left?: Element | null) {
  await dialogsGone()
  // Skips a closed page, which stays in the document until its transition has ended.
  const page = document.querySelector<HTMLElement>('.page:not([inert], .page-leave-active)')
  if (!page) return
  if (!isFirst && !page.contains(document.activeElement)) restoreFocus(left)
  const label = page.ariaLabel
  const title = label ? undefined : await titleOf(page)
  if (page.inert) return
  document.title = label || title?.textContent.trim() || 'Quenlo体育'
  if (!isFirst && !page.contains(document.activeElement)) focusForScreenReader(title ?? page)
}

/**
 * Controls and cards that can be tapped, but aren't buttons to the browser: Enter and the space bar have no effect on
 * them by themselves.
 */
const DRAWN_CONTROLS = ':is([role=button], [role=switch], [role=checkbox], [role=radio], [role=tab]):not(button)'

function tapByKey(event: KeyboardEvent) {
  const { key, target } = event
  if ((key !== 'Enter' && key !== ' ') || !(target instanceof HTMLElement) || !target.matches(DRAWN_CONTROLS)) return
  event.preventDefault()
  target.click()
}

/**
 * Marks the document while the user moves with the Tab key: only then is the focus visible. An iPhone would also show
 * the focus that a dialog sets.
 */
function showFocus() {
  const { dataset } = document.documentElement
  addEventListener('keydown', ({ key }) => key === 'Tab' && (dataset.keys = ''), true)
  addEventListener('pointerdown', () => delete dataset.keys, true)
}

export function manageFocus() {
  showFocus()
  const left = new WeakMap<Page, Element | null>()
  watch(topPage, (_, before) => before && left.set(before, document.activeElement))
  watch(
    [topPage, () => topPage()?.component],
    ([page, drawn], [before]) => page && drawn && focusPage(!before, left.get(page)),
    { flush: 'post', immediate: true },
  )

  const origins: (Element | null)[] = []
  /** Where the focus was before the dialog that was closed last. */
  let lastOrigin: Element | null
  watch(
    () => overlays.shown.length,
    async (count, before) => {
      const { activeElement } = document
      // If a dialog follows another one at once, the focus is still in the first one, which is about to disappear.
      const isLeaving = !!activeElement?.closest('dialog.over-leave-active')
      if (count > before) return void origins.push(isLeaving ? lastOrigin : activeElement)
      const origin = (lastOrigin = origins.splice(count)[0])
      await dialogsGone()
      restoreFocus(origin)
    },
  )
  // Names dialogs anew when their text changes, as that of a call for help does.
  watch(
    () => overlays.shown.map(({ props }) => Object.values(props) as unknown[]),
    () => {
      for (const dialog of document.querySelectorAll('dialog')) {
        dialog.ariaLabel = null
        nameDialog(dialog)
      }
    },
    { flush: 'post' },
  )

  addEventListener('keydown', tapByKey)
}
