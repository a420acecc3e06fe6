import { chromium, devices, type Browser, type Geolocation, type Page } from 'playwright-core'
import { afterAll, beforeEach, onTestFinished } from 'vitest'
import { getChromium } from '../scripts/chromium'
import { people, type Person } from '../server/data/people/people'
import { phoneOf, prepare } from './phone'
import { startRelease } from './release'
import { startServer } from './server'
import { sessionOf } from './session'

interface Visit {
  /** Who is signed in. `true` means 许青禾, the sample user. */
  signedIn?: boolean | Person
  /** Initial content of `localStorage`. */
  storage?: Record<string, string>
  place?: Geolocation
  /** Whether the phone is an iPhone. Otherwise, the app takes it for an Android phone. */
  iphone?: boolean
  /**
   * Path of a video (.y4m or .mjpeg) that the camera sees. The phone then runs on the real clock, which `wait` can't
   * move.
   */
  video?: string
  /**
   * Whether the service worker runs. Tests that start or reload the app offline need it. `page.route` doesn't see the
   * requests that it handles.
   */
  kept?: boolean
}

const startServers = process.env.RELEASED ? startRelease : startServer
let server = await startServers()
const browsersByVideo = new Map<string, Promise<Browser>>()

// Before a test is tried again, the server is restarted, so that its data is as it was at first.
beforeEach(async ({ task }) => {
  if (!task.result?.retryCount) return
  await server.stop()
  server = await startServers()
})

afterAll(async () => {
  for (const browser of browsersByVideo.values()) await (await browser).close()
  await server.stop()
})

/**
 * Opens the app at a page, on a phone of its own. All tests of a file share the server's data. The test fails if the
 * app throws, logs an error, or requests something that doesn't exist, such as a picture.
 */
export async function visit(target = '', { signedIn, storage = {}, place, iphone, video = '', kept }: Visit = {}) {
  const { address: home } = server
  const browser = await (browsersByVideo.get(video) ?? launch(video))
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
  if (!video) await context.clock.install()
  const page = await context.newPage()
  const faults = faultsOf(page)

  onTestFinished(async ({ task }) => {
    if (faults.length || task.result?.state === 'fail') {
      await page.screenshot({ path: `tests/failed/${task.name.replace(/\W+/gu, '-')}.png` }).catch(() => {})
    }
    // A reply that the test changes may still be on its way when the test ends.
    for (const open of context.pages()) await open.unrouteAll({ behavior: 'ignoreErrors' })
    await context.close()
    if (faults.length) throw new Error(faults.join('\n'))
  })

  await page.goto(`${home}/${target && `#${target}`}`)
  return {
    page,
    phone: phoneOf(page, context, !!video),
    /** Sends a request as this user, but without the app, as if they had done something on another device. */
    send: (path: string, fields: object) =>
      fetch(server.servers + path, {
        method: 'POST',
        headers: { token: person?.token ?? '', 'content-type': 'application/json' },
        body: JSON.stringify(fields),
      }),
  }
}

function launch(video: string) {
  const browser = chromium.launch({
    ...getChromium(),
    args: [
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      ...server.flags,
      ...(video && [`--use-file-for-fake-video-capture=${video}`]),
    ],
  })
  browsersByVideo.set(video, browser)
  return browser
}

function faultsOf(page: Page) {
  const faults: string[] = []
  page.on('pageerror', error => faults.push(error.stack ?? error.message))
  page.on('console', message => {
    // Failed requests are reported in more detail below, and a network that the test has cut off is no fault.
    const isLoading = /^Failed to load|ERR_INTERNET_DISCONNECTED|fetching the script/.test(message.text())
    if (message.type() === 'error' && !isLoading) faults.push(message.text())
  })
  page.on('response', response => {
    // With 401, the shop tells the app that the user has to sign in: no fault.
    if (response.status() >= 400 && response.status() !== 401)
      faults.push(`${response.status()} ${response.request().method()} ${response.url()}`)
  })
  return faults
}
