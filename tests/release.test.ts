import { rmSync } from 'node:fs'
import { afterAll, expect, test } from 'vitest'
import { sampleUsers } from '../server/data/people/people'
import { venues } from '../server/data/places/venues'
import { buildApp } from './build'
import { MAIN_SERVER } from './release'

// A build for production: it can't simulate functions of a phone, and its servers are on another origin.
const dist = (process.env.DIST = buildApp({
  VITE_APP_URL: MAIN_SERVER,
  // Empty, as this machine may have an `.env.production` that sets them for a real release.
  VITE_CDN_URL: '',
  VITE_AI_URL: '',
  VITE_MAP_TILES: `${MAIN_SERVER}/map/tiles/{z}/{x}/{y}.png`,
  VITE_REGEO_URL: `${MAIN_SERVER}/map/regeo`,
  VITE_PLACE_TIPS_URL: `${MAIN_SERVER}/map/tips`,
  VITE_DRIVING_ROUTE_URL: `${MAIN_SERVER}/map/route`,
}))
process.env.RELEASED = '1'
afterAll(() => rmSync(dist, { recursive: true }))
const { visit } = await import('./visit')

const isDrawn = (picture: Element) => picture instanceof HTMLImageElement && picture.naturalWidth > 0

test('a user of the production build can sign in by mobile number', async () => {
  const { page, phone } = await visit()
  await page.route('**/assets/index-*.js', route => route.abort(), { times: 1 })
  await phone.reload()
  await phone.tap('重试')
  await phone.sees('随便逛逛')
  await phone.misses('微信登录')
  await phone.tap('同意Quenlo体育')
  await phone.type('请输入手机号', '13800138000')
  await phone.tap('获取验证码')
  await phone.type('4位数字', '2468')
  await phone.tap('确定')
  await phone.isOn('pages/index/index')
  await page.evaluate(() => (location.hash = '#/pages/my/order/myOrder?current=1'))
  await expect.poll(() => page.locator('.event-order img').first().evaluate(isDrawn)).toBe(true)
})

test("a user of the production build is told that they can't pay in a browser", async () => {
  const [hall] = venues
  const { phone } = await visit(`/pages/venue/venueDetails?id=${hall!.id}`, { signedIn: true })
  await phone.tap(hall!.tickets[0]!.title)
  await phone.sees('网页版暂不支持付款')
  await phone.misses('立即支付')

  const { phone: free } = await visit('/pages/venue/venueDetails?id=6', { signedIn: true })
  await free.tap('预定')
  await free.tap('确定提交')
  await free.sees('预定成功')
})

test('a user of the production build can watch videos', async () => {
  const { page, phone } = await visit('/pages/sportsmeeting/index', { signedIn: true })
  const latest = { av_version: '99.0.0', av_download_url: page.url().split('#')[0], av_is_force_update: 1 }
  await phone.answer('sports/app/latest', { data: latest })
  await page.evaluate(() => (location.hash = '#/pages/index/index'))
  await phone.isOn('pages/index/index')
  await phone.reload()
  await phone.isOn('pages/index/index')
  await page.evaluate(() => (location.hash = '#/pages/sportsmeeting/index'))
  await phone.tap('市民跳绳视频赛')
  await page.frameLocator('iframe').getByText('拍摄参赛视频').waitFor()
  await page.evaluate(() => (location.hash = '#/pages/apps/find/details/details?id=1'))
  await expect
    .poll(() => page.locator('.rich-text video').evaluate(video => (video as HTMLVideoElement).videoWidth))
    .toBeGreaterThan(0)
})

test('a runner with an iPhone can call for help in the production build', async () => {
  const { page, phone } = await visit('/pages/my/contestantInfoDesk/playerService', {
    signedIn: sampleUsers.zhe,
    iphone: true,
    place: { latitude: 31.2, longitude: 122.9, accuracy: 6 },
  })
  await phone.tap('赛中导航')
  await phone.tap('开始比赛')
  await phone.wait(5)
  await phone.sees('跑步中')
  await phone.reload()
  await phone.sees('跑步中')
  await phone.tap('SOS')
  await page.getByRole('button', { name: '确定' }).tap()
  await phone.sees('SOS已经发出')
  await phone.tap('知道了')
  await phone.tap('赛中导航')
  await page.locator('.leaflet-tile-loaded').first().waitFor()
})
