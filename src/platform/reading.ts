/** For whoever hears the screen, or goes through it with keys: where they are, and where they go on. */
import { nextTick, watch } from 'vue'
import { overlays } from './dialogs'
import { topPage, type Page } from './pages/stack'

/** What closes gives the focus back. Never to a text field: nobody wants its keyboard to rise by itself. */
export function goOnAt(place: Element | null | undefined) {
  if (place instanceof HTMLElement && !place.matches('input, textarea')) place.focus({ preventScroll: true })
}

/** Something to read that is no control. */
export function readFrom(place: HTMLElement) {
  place.tabIndex = -1
  goOnAt(place)
}

/** A dialog says what stands before its first control, such as a question, or else its heading. */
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

/** Settles when no dialog that was answered covers the pages any more. */
async function uncovered() {
  await nextTick()
  while (document.querySelector('dialog.over-leave-active')) await new Promise(requestAnimationFrame)
}

/** The title of a page may come with what it shows. */
async function titleOf(page: HTMLElement) {
  for (let tries = 0; ; tries++) {
    const titles = [...page.querySelectorAll('h1')]
    const title = titles.find(({ textContent, children }) => textContent.trim() || children.length)
    if (title || tries === 20 || page.inert) return title ?? titles[0]
    await new Promise(resolve => setTimeout(resolve, 100))
  }
}

/**
 * A new page is told by its label or its title, unless one of its fields has the cursor; one that comes back goes on
 * where it was left.
 * The first has been read by now.
 */
async function arrive(isFirst: boolean, left?: Element | null) {
  await uncovered()
  // One that is replaced is still there while it leaves.
  const page = document.querySelector<HTMLElement>('.page:not([inert], .page-leave-active)')
  if (!page) return
  if (!isFirst && !page.contains(document.activeElement)) goOnAt(left)
  const label = page.ariaLabel
  const title = label ? undefined : await titleOf(page)
  if (page.inert) return
  document.title = label || title?.textContent.trim() || 'Quenlo体育'
  if (!isFirst && !page.contains(document.activeElement)) readFrom(title ?? page)
}

/** What the kit draws as a control, and a page as a card that can be tapped, is no button to the browser. */
const DRAWN = ':is([role=button], [role=switch], [role=checkbox], [role=radio], [role=tab]):not(button)'

function tapByKey(event: KeyboardEvent) {
  const { key, target } = event
  if ((key !== 'Enter' && key !== ' ') || !(target instanceof HTMLElement) || !target.matches(DRAWN)) return
  event.preventDefault()
  target.click()
}

/** An iPhone takes the focus that a dialog gives for that of a key: only who really goes by keys is shown where it is. */
function showFocus() {
  const { dataset } = document.documentElement
  addEventListener('keydown', ({ key }) => key === 'Tab' && (dataset.keys = ''), true)
  addEventListener('pointerdown', () => delete dataset.keys, true)
}

export function leadReaders() {
  showFocus()
  const left = new WeakMap<Page, Element | null>()
  watch(topPage, (_, before) => before && left.set(before, document.activeElement))
  watch(
    [topPage, () => topPage()?.component],
    ([page, drawn], [before]) => page && drawn && arrive(!before, left.get(page)),
    { flush: 'post', immediate: true },
  )

  const origins: (Element | null)[] = []
  watch(
    () => overlays.laid.length,
    async (count, before) => {
      if (count > before) return void origins.push(document.activeElement)
      const origin = origins.splice(count)[0]
      await uncovered()
      goOnAt(origin)
    },
  )
  watch(
    () => overlays.laid,
    () => document.querySelectorAll('dialog').forEach(nameDialog),
    { flush: 'post' },
  )

  addEventListener('keydown', tapByKey)
}
