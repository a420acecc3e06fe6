import { mkdirSync, writeFileSync } from 'node:fs'
import { afterAll, onTestFinished } from 'vitest'
import { people } from '../../server/world/people'
import { startServer } from '../server'
import { startWebKit } from './driver'

const server = await startServer()
afterAll(() => server.stop())

/** The app in the engine of iPhones, on a phone of its own. */
export async function visit(target = '', { signedIn = false } = {}) {
  const browser = await startWebKit({ width: 375, height: 812 })
  const phone = phoneOf(browser)
  onTestFinished(async ({ task }) => {
    if (task.result?.state === 'fail') {
      mkdirSync('tests/failed', { recursive: true })
      writeFileSync(`tests/failed/webkit-${task.name.replace(/\W+/gu, '-')}.png`, await browser.screenshot())
    }
    await browser.stop()
  })

  const address = `${server.address}/${target && `#${target}`}`
  if (signedIn) {
    const { token } = people[0]
    const reply = await fetch(`${server.address}/addons/miniform/user/index`, { headers: { token } })
    const { data } = (await reply.json()) as { data: { userInfo: object } }
    // Any file of the server stands for its origin.
    await browser.go(`${server.address}/static/my/card/front.png`)
    await browser.run(
      'localStorage.lifeData = arguments[0]',
      JSON.stringify({ vuex_token: token, vuex_user: data.userInfo }),
    )
  }
  await browser.go(address)
  return { browser, phone }
}

/** The smallest thing to be seen that says the words, and takes taps. */
const FIND = `
  const [words] = arguments
  const says = element =>
    [element.ariaLabel, element.placeholder, element.alt].some(text => text?.includes(words)) ||
    [...element.childNodes].some(node => node.nodeType === 3 && node.data.includes(words))
  return [...document.querySelectorAll('body *')].find(
    element => says(element) && !element.closest('[inert]') && element.checkVisibility({ visibilityProperty: true }),
  )`

/** What somebody does with the phone in hand, as in the other roads. */
function phoneOf(browser: Awaited<ReturnType<typeof startWebKit>>) {
  async function until<Answer>(what: string, look: () => Promise<Answer>) {
    for (const end = Date.now() + 30_000; Date.now() < end; await new Promise(resolve => setTimeout(resolve, 100))) {
      const found = await look()
      if (found) return found
    }
    throw new Error(`In vain: ${what}`)
  }
  const seen = (words: string) => until(words, () => browser.run<object | null>(FIND, words))
  /** Pages on the move take no taps. */
  const settled = () =>
    until('still pages', () =>
      browser.run<boolean>(
        "return !document.querySelector('.page-enter-active, .page-leave-active, .over-leave-active')",
      ),
    )

  return {
    sees: seen,
    misses: (words: string) => until(`no ${words}`, async () => !(await browser.run(FIND, words))),
    isOn: (path: string) =>
      until(path, () => browser.run<boolean>(`return !!document.querySelector('[data-page="${path}"]:not([inert])')`)),
    async tap(words: string) {
      await settled()
      await browser.click(await seen(words))
    },
    async type(field: string, text: string) {
      await settled()
      await browser.type(await seen(field), text)
    },
    async hold(words: string, seconds = 4) {
      await settled()
      const origin = await seen(words)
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
