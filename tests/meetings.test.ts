import type { Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { cameraVideoOf } from './camera-video'
import { visit } from './visit'

/** The pose detection takes long on a busy machine. */
const POSE_TIMEOUT_MS = 180_000
/** Made before the tests begin, as this takes long on a busy machine. */
const squatVideo = await cameraVideoOf('shoulderKnee3')

test(
  'a user joins a sports meeting with its password, does squats, and appears in the ranking',
  { timeout: POSE_TIMEOUT_MS },
  async () => {
    const { page, phone } = await visit('/pages/index/index', { signedIn: true, video: squatVideo })
    await phone.tap('AI运动做起来')
    await phone.tap('澜东大学运动周')
    await phone.type('5位数字', '24680')
    await phone.tap('加入')
    await phone.sees('密码错误')
    await phone.type('5位数字', '13579')
    await phone.tap('加入')
    await phone.isOn('pages/sportsmeeting/detail')
    const ownOn = (name: string) => page.locator(`[data-page="pages/sportsmeeting/${name}"] .ranking-row.own`)
    await phone.sees('排行榜前10名')
    expect(await ownOn('detail').count()).toBe(0)

    // The ranking opens before the server has saved the result. The user must appear in it once that is done.
    const answer = await phone.holdBack('Activity/save')
    await phone.tap('开始挑战')
    await phone.isOn('pages/sport/AIVideo')
    await phone.tap('开始')
    await page.locator('[data-page="pages/sportsmeeting/sports-finish"]').waitFor({ timeout: POSE_TIMEOUT_MS })
    await phone.tap('查看排名')
    await phone.isOn('pages/sportsmeeting/Leaderboard')
    answer()
    await ownOn('Leaderboard').getByText('许青禾').waitFor()

    await phone.back()
    await phone.isOn('pages/sport/AIVideo')
    await phone.back()
    await phone.isOn('pages/sportsmeeting/detail')
    await ownOn('detail').getByText('许青禾').waitFor()
  },
)

test('a user films their attempt at a contest, and can resend the video after the network was lost', async () => {
  const { page, phone } = await visit('/pages/sportsmeeting/index', { signedIn: true })
  const video = async () => {
    await page.frameLocator('iframe').getByText('拍摄参赛视频').tap()
    await phone.isOn('pages/webview/sportsMeet/testVideo')
    await page.locator('[aria-label=开始拍摄]:enabled').tap()
  }
  await phone.tap('市民跳绳视频赛')

  // If the user goes back while the video is being uploaded, this uses up none of the day's three submissions.
  await video()
  await phone.wait(62)
  await phone.type('请输入成绩', '60')
  const leave = async (route: Route) => {
    await phone.back()
    await page.locator('dialog').getByText('确定').tap()
    await phone.isOn('pages/webview/webview')
    await route.continue()
  }
  await page.route('**/Common/upload', leave, { times: 1 })
  const arrival = page.waitForResponse('**/Common/upload')
  await phone.tap('确定')
  await arrival

  await video()
  await phone.wait(58)
  await phone.tap('结束拍摄')
  await phone.wait(3)
  await phone.isOn('pages/webview/sportsMeet/submitVideo')
  // The time ran out while the app was asking whether to stop, so the video is complete. A late answer must not discard
  // it.
  await page.locator('dialog').getByText('确定').tap()
  await phone.isOn('pages/webview/sportsMeet/submitVideo')

  await phone.type('请输入成绩', '88')
  await phone.loseNetwork()
  await phone.tap('确定')
  await phone.sees('网络连接失败')
  await phone.loseNetwork(false)
  await phone.wait(1)
  await phone.refuse('parending/form/form', '系统繁忙，请稍后再试')
  await phone.tap('确定')
  await phone.sees('系统繁忙，请稍后再试')
  await phone.wait(1)
  await phone.tap('确定')
  await phone.sees('今日还有2次提交机会')
  await phone.tap('返回主页')
  await phone.isOn('pages/webview/webview')
})

test('a user sees the start button as soon as a school contest begins, without a reload', async () => {
  const { page, phone } = await visit('', { signedIn: true })
  let actstatus = 0
  await page.route('**/Activity/detail*', async route => {
    const body = (await (await route.fetch()).json()) as { data: object }
    await route.fulfill({ json: { ...body, data: { ...body.data, actstatus } } })
  })
  await page.evaluate(() => (location.hash = '/pages/sportsmeeting/sportIndex?id=22'))
  await phone.sees('活动未开始')
  actstatus = 1
  await phone.wait(31)
  await phone.sees('开始跳绳')
})

test('a pupil signs up for a school challenge, and appears in the ranking of their class', async () => {
  const { page, phone } = await visit('/pages/sportsmeeting/customActivities/detail/index?id=13', { signedIn: true })
  const choose = async (field: string, value: string) => {
    await phone.tap(field)
    await phone.tap(value)
  }
  await phone.tap('请选择班级')
  await phone.sees('请先选择年级')
  await choose('请选择学校', '望潮实验小学')
  await choose('请选择年级', '五年级')
  // Another school has other grades, so the grade must be chosen again.
  await choose('望潮实验小学', '澄湖中学')
  await choose('请选择年级', '初二')
  await choose('请选择班级', '2班')
  await phone.type('请输入学号', '2026001')
  await phone.type('请输入姓名', '许小禾')
  await page.route('**/school/form/add', route => route.abort(), { times: 1 })
  await phone.tap('报名参赛')
  await phone.sees('没有收到回复')
  // The child's name must not stay on the phone.
  expect(await page.evaluate(() => JSON.stringify({ ...localStorage }))).not.toContain('许小禾')
  await phone.tap('报名参赛')
  await phone.tap('仍要提交')
  await phone.sees('报名成功')
  await phone.wait(1)
  await phone.isOn('pages/sportsmeeting/customActivities/index')

  await phone.tap('详细排名')
  for (const name of ['澄湖中学', '初二', '2班']) await phone.tap(name)
  await page.locator('.school-tree .ranking-row', { hasText: '许小禾' }).waitFor()
})
