/** Takes the README's picture anew, from the running app: node scripts/run.mjs scripts/make-picture.ts */
import { rmSync, writeFileSync } from 'node:fs'
import gcoord from 'gcoord'
import { chromium, type Geolocation, type Page } from 'playwright-core'
import { people, sampleUsers, type Person } from '../server/data/people/people'
import { venues } from '../server/data/places/venues'
import { races } from '../server/data/raceday/races'
import { buildApp } from '../tests/build'
import { cameraVideoOf } from '../tests/camera-video'
import { phoneOf, prepare } from '../tests/phone'
import { startServer } from '../tests/server'
import { sessionOf } from '../tests/session'
import { getChromium } from './chromium'

type Phone = ReturnType<typeof phoneOf>
interface Screen {
  path: string
  person?: Person
  /** Whether the page uses the camera. The camera shows a video, which needs the real clock. */
  showsVideo?: boolean
  use?(phone: Phone, page: Page): Promise<unknown>
}

/** The course of today's race in WGS-84, as phones report positions. */
const course = races[0]!.course.map((place): Geolocation => {
  const [longitude, latitude] = gcoord.transform([...place] as [number, number], gcoord.GCJ02, gcoord.WGS84)
  return { longitude, latitude, accuracy: 6 }
})

async function run({ moveTo, wait }: Phone, places: Geolocation[]) {
  for (const place of places) {
    await moveTo(place)
    await wait(15)
  }
}

const screens: Screen[] = [
  { path: '/pages/index/index' },
  {
    path: '/pages/sport/runStart?model=开始跑步&MusicListId=null',
    async use(phone) {
      await phone.sees('暂停')
      await run(phone, course.slice(0, 60))
      await phone.tap('地图')
    },
  },
  {
    path: '/pages/PoseAICode/shoulderKnee3-0?type=0&model=1',
    showsVideo: true,
    use: (_, page) => page.locator('footer .big', { hasText: /^6$/ }).waitFor(),
  },
  {
    path: '/pages/my/contestantInfoDesk/playerService',
    person: sampleUsers.zhe,
    async use(phone) {
      await phone.tap('赛中导航')
      await phone.tap('开始比赛')
      // The race began an hour ago, so the runner has already come far.
      await run(phone, course.filter((_, at) => at % 2).slice(0, 240))
    },
  },
  {
    path: '/pages/venue/venueMotion?molds=羽毛球',
    async use(phone, page) {
      await phone.tap(venues[0]!.name)
      await page.getByRole('button', { name: /^预订/ }).nth(1).tap()
      for (const field of [1, 2])
        await page
          .getByLabel(new RegExp(`^${field}号场地 (09|1).*可预定`))
          .first()
          .tap()
    },
  },
  { path: '/pages/tabBar/index/index', use: phone => phone.sees('热门') },
]

const dist = buildApp()
const server = await startServer(dist)
const browser = await chromium.launch({
  ...getChromium(),
  args: [
    '--use-fake-ui-for-media-stream',
    '--use-fake-device-for-media-stream',
    `--use-file-for-fake-video-capture=${await cameraVideoOf('shoulderKnee3')}`,
  ],
})

async function shoot({ path, person = people[0]!, showsVideo, use }: Screen) {
  const local = Object.entries(await sessionOf(server.address, person))
  const context = await browser.newContext({
    viewport: { width: 375, height: 812 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    permissions: ['geolocation', 'camera'],
    geolocation: { latitude: 31.199, longitude: 122.905 },
    storageState: {
      cookies: [],
      origins: [{ origin: server.address, localStorage: local.map(([name, value]) => ({ name, value })) }],
    },
  })
  context.setDefaultTimeout(120_000)
  await context.addInitScript(prepare)
  if (!showsVideo) await context.clock.install()
  const page = await context.newPage()
  await page.goto(`${server.address}/#${path}`)
  const phone = phoneOf(page, context, showsVideo)
  await use?.(phone, page)
  if (!showsVideo) {
    await phone.wait(5)
    // Pictures load by the real clock, not by the one that the test sets.
    await page.waitForTimeout(5000)
  }
  const shot = await page.screenshot()
  await context.close()
  return `data:image/png;base64,${shot.toString('base64')}`
}

/**
 * Runs in the page. Draws the phones side by side on a transparent ground, with a thin edge that is visible on white
 * and on black.
 */
async function compose(shots: string[]) {
  const [width, height, gap, corner] = [312, 676, 26, 28]
  const canvas = Object.assign(document.createElement('canvas'), { width: shots.length * (width + gap) - gap, height })
  const pen = canvas.getContext('2d')!
  pen.imageSmoothingQuality = 'high'
  pen.strokeStyle = '#8a94a880'
  pen.lineWidth = 4
  for (const [at, src] of shots.entries()) {
    const image = Object.assign(new Image(), { src })
    await image.decode()
    pen.save()
    pen.beginPath()
    pen.roundRect(at * (width + gap), 0, width, height, corner)
    pen.clip()
    pen.drawImage(image, at * (width + gap), 0, width, height)
    pen.stroke()
    pen.restore()
  }
  return canvas.toDataURL('image/webp', 0.9)
}

const shots = await Promise.all(screens.map(shoot))
const picture = await (await browser.newPage()).evaluate(compose, shots)
writeFileSync('docs/app.webp', Buffer.from(picture.split(',')[1]!, 'base64'))

await browser.close()
await server.stop()
rmSync(dist, { recursive: true })
