import { chromium, devices, type Browser, type Geolocation, type Page } from 'playwright-core'
import { afterAll, beforeEach, onTestFinished } from 'vitest'
import { getChromium } from '../scripts/chromium'
import { people, type Person } from '../server/world/people/people'
import { phoneOf, prepare } from './phone'
import { startRelease } from './release'
import { startServer } from './server'
import { sessionOf } from './session'

interface Visit {
  /** As 许青禾, the sample user, or as somebody else. */
  signedIn?: boolean | Person
  /** What the phone's storage holds, as it stands there. */
  storage?: Record<string, string>
  place?: Geolocation
  /** Everything else is taken for an Android phone. */
  iphone?: boolean
  /** A film (.y4m or .mjpeg) that the camera sees. Its clock is the real one: `wait` does nothing here. */
  film?: string
  /** For a road that starts or reloads without a network: what passes the keeper's hands meets no `page.route`. */
  kept?: boolean
}

const start = process.env.RELEASED ? startRelease : startServer
let server = await start()
const browsers = new Map<string, Promise<Browser>>()

// A road that is tried again finds the world as it was at first.
beforeEach(async ({ task }) => {
  if (!task.result?.retryCount) return
  await server.stop()
  server = await start()
})

afterAll(async () => {
  for (const browser of browsers.values()) await (await browser).close()
  await server.stop()
})

/**
 * Opens the app at a page, on a phone of its own. The servers' world lives as long as the test file.
 * The road fails when the app throws, or asks for a picture or an endpoint that is not there.
 */
export async function visit(target = '', { signedIn, storage = {}, place, iphone, film = '', kept }: Visit = {}) {
  const { address: home } = server
  const browser = await (browsers.get(film) ?? launch(film))
  const person = signedIn === true ? people[0] : signedIn || undefined
  const local = { ...(person && (await sessionOf(server.servers, person))), ...storage }
  const context = await browser.newContext({
    viewport: { width: 375, height: 812 },
    isMobile: true,
    hasTouch: true,
    serviceWorkers: kept ? 'allow' : 'block',
    userAgent: iphone ? devices['iPhone 15'].userAgent : undefined,
    locale: 'zh-CN',
    timezoneId: process.env.ZONE ?? 'America/New_York',
    permissions: ['geolocation', 'camera', 'microphone', 'clipboard-read', 'clipboard-write'],
    geolocation: place,
    storageState: {
      cookies: [],
      origins: [{ origin: home, localStorage: Object.entries(local).map(([name, value]) => ({ name, value })) }],
    },
  })
  context.setDefaultTimeout(30_000)
  await context.addInitScript(prepare)
  if (!film) await context.clock.install()
  const page = await context.newPage()
  const faults = faultsOf(page)

  onTestFinished(async ({ task }) => {
    if (faults.length || task.result?.state === 'fail') {
      await page.screenshot({ path: `tests/failed/${task.name.replace(/\W+/gu, '-')}.png` }).catch(() => {})
    }
    // A road may end while a reply that it changes is still on its way.
    for (const open of context.pages()) await open.unrouteAll({ behavior: 'ignoreErrors' })
    await context.close()
    if (faults.length) throw new Error(faults.join('\n'))
  })

  await page.goto(`${home}/${target && `#${target}`}`)
  return {
    page,
    phone: phoneOf(page, context),
    /** What the visitor has done elsewhere: sent past the app. */
    send: (path: string, fields: object) =>
      fetch(server.servers + path, {
        method: 'POST',
        headers: { token: person?.token ?? '', 'content-type': 'application/json' },
        body: JSON.stringify(fields),
      }),
  }
}

function launch(film: string) {
  const browser = chromium.launch({
    ...getChromium(),
    args: [
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      ...server.flags,
      ...(film && [`--use-file-for-fake-video-capture=${film}`]),
    ],
  })
  browsers.set(film, browser)
  return browser
}

function faultsOf(page: Page) {
  const faults: string[] = []
  page.on('pageerror', error => faults.push(error.stack ?? error.message))
  page.on('console', message => {
    // What did not load is told better below, and a network that is taken away is no fault.
    const isLoading = /^Failed to load|ERR_INTERNET_DISCONNECTED|fetching the script/.test(message.text())
    if (message.type() === 'error' && !isLoading) faults.push(message.text())
  })
  page.on('response', response => {
    // The shop says in no other way that somebody has to sign in.
    if (response.status() >= 400 && response.status() !== 401)
      faults.push(`${response.status()} ${response.request().method()} ${response.url()}`)
  })
  return faults
}
