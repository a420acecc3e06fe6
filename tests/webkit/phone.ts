import type { startWebKit } from './driver'

/** Finds the visible element that itself has these words as its text or label. Covered pages don't count. */
const FIND_SCRIPT = `
  const [words] = arguments
  const says = element =>
    [element.ariaLabel, element.placeholder, element.alt].some(text => text?.includes(words)) ||
    [...element.childNodes].some(node => node.nodeType === 3 && node.data.includes(words))
  return [...document.querySelectorAll('body *')].find(
    element => says(element) && !element.closest('[inert]') && element.checkVisibility({ visibilityProperty: true }),
  )`

/** A phone in the hands of a user. Its methods work like those in `tests/phone.ts`. */
export function phoneOf(browser: Awaited<ReturnType<typeof startWebKit>>) {
  async function until<Answer>(what: string, look: () => Promise<Answer>) {
    for (const end = Date.now() + 30_000; Date.now() < end; await new Promise(resolve => setTimeout(resolve, 100))) {
      const found = await look()
      if (found) return found
    }
    throw new Error(`In vain: ${what}`)
  }
  const seen = (words: string) => until(words, () => browser.run<object | null>(FIND_SCRIPT, words))
  /** Waits until no page or dialog is moving, as those take no taps. */
  const settled = () =>
    until('still pages', () =>
      browser.run<boolean>(
        "return !document.querySelector('.page-enter-active, .page-leave-active, .over-leave-active')",
      ),
    )

  /** Finds an element once it has stopped moving: a tap would otherwise miss it. */
  async function still(words: string) {
    await settled()
    let before = ''
    await until(`${words}, at rest`, async () => {
      const place = JSON.stringify(await browser.run('return arguments[0].getBoundingClientRect()', await seen(words)))
      return place === before || void (before = place)
    })
    return seen(words)
  }

  return {
    sees: seen,
    misses: (words: string) => until(`no ${words}`, async () => !(await browser.run(FIND_SCRIPT, words))),
    isOn: (path: string) =>
      until(path, () => browser.run<boolean>(`return !!document.querySelector('[data-page="${path}"]:not([inert])')`)),
    /** Waits until an expression holds in the page. */
    comesTrue: (expression: string) => until(expression, () => browser.run<boolean>(`return ${expression}`)),
    tap: async (words: string) => browser.click(await still(words)),
    type: async (field: string, text: string) => browser.type(await still(field), text),
    async hold(words: string, seconds = 4) {
      const origin = await still(words)
      await browser.press([
        { type: 'pointerMove', duration: 0, x: 0, y: 0, origin },
        { type: 'pointerDown', button: 0 },
        { type: 'pause', duration: seconds * 1000 },
        { type: 'pointerUp', button: 0 },
      ])
    },
    back: browser.back,
    reload: browser.reload,
  }
}
