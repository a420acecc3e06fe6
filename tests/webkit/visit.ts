import { mkdirSync, writeFileSync } from 'node:fs'
import { afterAll, onTestFinished } from 'vitest'
import { people } from '../../server/data/people/people'
import { startServer } from '../server'
import { startWebKit } from './driver'
import { phoneOf } from './phone'

const server = await startServer()
afterAll(() => server.stop())

/** Opens the app in WebKit, the engine of all iPhones, on a phone of its own. */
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
    // `localStorage` can only be set on a page of the same origin. Any file of the server will do.
    await browser.go(`${server.address}/static/my/card/front.png`)
    await browser.run(
      'localStorage.lifeData = arguments[0]',
      JSON.stringify({ vuex_token: token, vuex_user: data.userInfo }),
    )
  }
  await browser.go(address)
  return { browser, phone }
}
