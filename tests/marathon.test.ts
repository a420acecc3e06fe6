import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { phoneOf } from './phone'
import { visit } from './visit'

const START = { latitude: 31.2, longitude: 122.9, accuracy: 8 }

/** Runs east at 4 m a second. */
function runner(page: Page, from = START.longitude) {
  const { moveTo, wait } = phoneOf(page, page.context())
  let longitude = from
  return async (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      longitude += 0.000042
      await moveTo({ ...START, longitude })
      await wait(1)
    }
    return longitude
  }
}
const shownDistance = async (page: Page) => Number(await page.locator('.run-panel .distance').textContent())

test('a run that the app was closed over is taken up, ended without a network, and arrives once', async () => {
  const { page: closed, phone: before } = await visit('/pages/onlineMarathon/runAndroid?matchId=8', {
    signedIn: true,
    place: START,
  })
  const context = closed.context()
  await before.sees('暂停')
  const reached = await runner(closed)(30)
  expect(await shownDistance(closed)).toBeGreaterThan(0.08)
  await closed.close()

  const page = await context.newPage()
  const phone = phoneOf(page, context)
  await page.goto(`${new URL(closed.url()).origin}/`)
  await phone.sees('检测到你有意外退出的赛事')
  await phone.tap('确定')
  await phone.sees('暂停')
  // Whoever took a bus meanwhile gets nothing for it.
  await runner(page, reached + 0.02)(30)
  expect(await shownDistance(page)).toBeGreaterThan(0.17)
  expect(await shownDistance(page)).toBeLessThan(0.25)

  let sent = 0
  await page.route('**/saveCoordinateHistory', async route => {
    if (!sent++) await route.fetch()
    await route.abort()
  })
  await phone.tap('暂停')
  await phone.hold('长按结束')
  await phone.tap('确认')
  await phone.sees('成绩还没有送到')
  await phone.tap('再试一次')
  await phone.isOn('pages/onlineMarathon/finishMap')
  expect(sent).toBe(1)
  await phone.tap('分享')
  await page.getByAltText('海报').waitFor()
})
