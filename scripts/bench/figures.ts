import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import type { Response } from 'playwright-core'
import { detectorSlowdown } from './camera'
import { longRun } from './long-run'
import { longestTask, onPhone, takeFastPhone, takePhone, timeUntilUsable, workTime, type Phone } from './phone'
import { courtsByLink } from './weak-network'

export interface Ground {
  /** Address of the app, and the folder that it is built into. */
  app: string
  dist: string
  /**
   * Address of a copy of the app's first page without the app's code. The loading time of the app is compared with it.
   */
  firstPage: string
  /** Address of a page with a list of a thousand rows. */
  list: string
}

export interface Figure {
  name: string
  limit: number
  unit: string
  /** Measures once. The median of several runs must not exceed the limit. */
  measure(ground: Ground): Promise<number>
}

/** Only matches when the launch screen has gone. */
const SIGN_IN_BUTTON = 'body:not(:has(#launch)) [data-page="pages/new-login/phoneLogin"] button'
const PASSWORD_FIELD = '[data-page="pages/new-login/login"] input'
const kilobytes = (script: string | Buffer) => gzipSync(script).length / 1024

/**
 * Returns how many times longer the app takes to open than `alone`, the page without the app. Both are measured in
 * turns, so that other work on this machine slows both alike.
 */
async function compare(app: string, alone: string) {
  const time = async (address: string, selector: string) => {
    const { page, putBack } = await takePhone()
    const ms = await timeUntilUsable(page, address, selector)
    await putBack()
    return ms
  }
  let [withApp, without] = [0, 0]
  for (let round = 0; round < 3; round++) {
    withApp += await time(app, SIGN_IN_BUTTON)
    without += await time(alone, 'button')
  }
  return withApp / without
}

const whileScrolling = (
  { page, devtools }: Phone,
  gesture: { x: number; y: number; yDistance: number; speed: number },
) => longestTask(page, () => devtools.send('Input.synthesizeScrollGesture', gesture))

export const figures: Figure[] = [
  {
    name: 'first page usable',
    limit: 1.35,
    unit: '× the same page without the app',
    measure: ({ app, firstPage }) => compare(app, firstPage),
  },
  {
    name: 'script before the first page is usable',
    limit: 80,
    unit: 'KB',
    async measure({ app }) {
      const { page, putBack } = await takePhone()
      const scripts: Promise<Buffer>[] = []
      const note = (response: Response) => {
        if (response.request().resourceType() === 'script') scripts.push(response.body())
      }
      page.on('response', note)
      await timeUntilUsable(page, app, SIGN_IN_BUTTON)
      // Only scripts that have loaded by now count. They are read before the page closes, as their content is lost
      // then.
      page.off('response', note)
      const sizes = (await Promise.all(scripts)).map(kilobytes)
      await putBack()
      return sizes.reduce((sum, size) => sum + size, 0)
    },
  },
  {
    name: 'list of courts by link, on a weak network',
    limit: 2.4,
    unit: '× what its bytes need',
    measure: ({ app }) => courtsByLink(app),
  },
  {
    name: 'script that opens a page from another',
    limit: 15,
    unit: 'ms',
    async measure({ app }) {
      const phone = await takeFastPhone()
      const { page, devtools, putBack } = phone
      await timeUntilUsable(page, app, SIGN_IN_BUTTON)
      await page.waitForLoadState('networkidle')
      const open = async () => {
        await page.getByText('密码登录').tap()
        await page.waitForSelector(PASSWORD_FIELD)
      }
      const ms = await onPhone(phone, () => workTime(devtools, open, 'ScriptDuration'))
      await putBack()
      return ms
    },
  },
  {
    name: 'longest task while a list of 1,000 rows scrolls',
    limit: 50,
    unit: 'ms',
    async measure({ list }) {
      const phone = await takeFastPhone()
      await timeUntilUsable(phone.page, list, 'li')
      await phone.page.waitForLoadState('networkidle')
      const ms = await onPhone(phone, () => whileScrolling(phone, { x: 180, y: 600, yDistance: -10_000, speed: 4000 }))
      await phone.putBack()
      return ms
    },
  },
  {
    name: 'longest task while a grid of 600 cells scrolls',
    limit: 8,
    unit: 'ms',
    async measure({ list }) {
      const phone = await takeFastPhone()
      await timeUntilUsable(phone.page, `${list}/?grid`, '.slot-grid button')
      await phone.page.waitForTimeout(500)
      const gesture = { x: 300, y: 600, xDistance: -800, yDistance: -900, speed: 2500 }
      const ms = await onPhone(phone, () => whileScrolling(phone, gesture))
      await phone.putBack()
      return ms
    },
  },
  {
    name: 'bodies found by the detector alone',
    limit: 1.05,
    unit: '× those found before the camera',
    measure: ({ app }) => detectorSlowdown(app),
  },
  {
    name: 'a position in a run of six hours',
    limit: 0.3,
    unit: 'ms',
    measure: async ({ app }) => (await longRun(app)).position,
  },
  {
    name: 'its track drawn again',
    limit: 10,
    unit: 'ms',
    measure: async ({ app }) => (await longRun(app)).redraw,
  },
  {
    name: 'memory that its second half adds',
    limit: 1,
    unit: 'MB',
    measure: async ({ app }) => (await longRun(app)).growth,
  },
  {
    name: 'largest file of a page',
    limit: 30,
    unit: 'KB',
    async measure({ dist }) {
      const read = (file: string) => readFileSync(join(dist, file), 'utf8')
      const manifest = JSON.parse(read('.vite/manifest.json')) as Record<string, { file: string }>
      const pages = Object.entries(manifest).filter(([source]) => /^src\/pages\/.*\.vue$/.test(source))
      return Math.max(...pages.map(([, { file }]) => kilobytes(read(file))))
    },
  },
]
