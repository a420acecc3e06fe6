import { expect, test } from 'vitest'
import { cameraVideoOf } from './camera-video'
import { visit } from './visit'

const goal = { modelGoalNum: '3' }
/** The pose detection takes long on a busy machine. */
const POSE_TIMEOUT_MS = 180_000
/** Made before the tests begin, as this takes long on a busy machine. */
const squatVideo = await cameraVideoOf('shoulderKnee3')

test(
  'a user does squats in front of the camera, which are counted and saved once',
  { timeout: POSE_TIMEOUT_MS },
  async () => {
    const { page, phone } = await visit('/pages/sport/AIVideo?id=6', {
      signedIn: true,
      storage: goal,
      video: squatVideo,
    })
    let saved = 0
    page.on('request', request => (saved += Number(request.url().includes('recordsave'))))

    await phone.tap('选择模式')
    await phone.tap('自由')
    // Each of these words is shown for less than a second, so the test looks for it in every frame.
    const passing = Promise.all(
      ['识别成功', 'GO'].map(words =>
        page.waitForFunction(words => document.querySelector('.sight')?.textContent.includes(words), words, {
          timeout: POSE_TIMEOUT_MS,
        }),
      ),
    )
    await phone.tap('开始运动')
    await passing
    await page.locator('footer .big', { hasText: /^3$/ }).waitFor({ timeout: POSE_TIMEOUT_MS })
    await phone.back()
    await phone.sees('是否放弃训练')
    await phone.tap('结束训练')
    await phone.isOn('/pages/sport/finish')
    await phone.sees('保存成功')
    await phone.reload()
    await phone.sees('恭喜你完成了')
    expect(saved).toBe(1)
  },
)

test(
  "a user's workout in a challenge is saved even if they give up the challenge",
  { timeout: POSE_TIMEOUT_MS },
  async () => {
    const address = '/pages/PoseAICode/shoulderKnee3-0?type=10&style=10&model=2&status=2&active_id=13&project_id=6'
    const { page, phone } = await visit(address, { signedIn: true, storage: { modelGoalNum: '20' }, video: squatVideo })
    const saved: string[] = []
    page.on('request', request => saved.push(...(request.url().match(/recordsave|Sport_Record.save/) ?? [])))
    await page.locator('footer .big', { hasText: /^19$/ }).waitFor({ timeout: POSE_TIMEOUT_MS })
    // Another app takes the camera. The repetitions counted so far must not be lost.
    await page.locator('video').evaluate((view: HTMLVideoElement) => {
      for (const track of (view.srcObject as MediaStream).getTracks()) track.stop()
    })
    await phone.sees('相机断开了')
    await phone.tap('返回')
    await phone.sees('还没达到目标')
    // The phone reloads the app, after another window has stored the goal of the user's next exercise.
    await page.evaluate(() => localStorage.setItem('modelGoalNum', '19'))
    await phone.reload()
    await phone.sees('个还在')
    await phone.tap('退出')
    await phone.tap('结束训练')
    await phone.sees('这次运动已保存到运动历史记录')
    expect(saved).toEqual(['recordsave'])
  },
)

test.each([
  ['shoulder', '俯卧撑'],
  ['support', '平板支撑'],
  ['sideBrace', '侧支撑抬腿'],
])('a workout is saved when its goal is reached (exercise $1)', { timeout: POSE_TIMEOUT_MS }, async (name, title) => {
  const video = await cameraVideoOf(name)
  const address = `/pages/PoseAICode/${name}-0?type=0&model=2&project_id=8`
  const { page, phone } = await visit(address, { signedIn: true, storage: goal, video })
  // For exercises on the floor, the camera's picture must fill the whole screen.
  expect(await page.locator('.pose-view.laid').boundingBox()).toMatchObject({ x: 0, y: 0 })
  // Opens another page at the moment when the goal is reached, as a doctor on duty may be called away. The result must
  // still be saved.
  await page.evaluate(() =>
    new MutationObserver((_, watcher) => {
      if (document.querySelector('footer .big')?.textContent !== '0') return
      watcher.disconnect()
      location.hash = '/pages/my/medal'
    }).observe(document.body, { subtree: true, childList: true, characterData: true }),
  )
  await page.locator('[data-page="pages/my/medal"]').waitFor({ timeout: POSE_TIMEOUT_MS })
  await phone.back()
  await page.locator('[data-page="pages/sport/finish"]').waitFor({ timeout: POSE_TIMEOUT_MS })
  await phone.sees(title)
  await phone.sees('恭喜你完成了')
  await phone.sees('保存成功')
})

test('a user who leaves a workout before the first repetition saves nothing, and the camera turns off', async () => {
  const { page, phone } = await visit('/pages/sport/model?title=深蹲&url=shoulderKnee3', { signedIn: true })
  let saved = 0
  page.on('request', request => (saved += Number(request.url().includes('recordsave'))))
  await page.route('**/pose/body.task', () => {})
  await phone.tap('自由')
  await phone.tap('开始运动')
  await phone.sees('正在准备识别')

  const view = await page.locator('.pose-view').elementHandle()
  const stream = await view!.evaluateHandle(video => (video as HTMLVideoElement).srcObject as MediaStream)
  await phone.tap('退出')
  await phone.tap('结束训练')
  await phone.sees('还没有计数')
  await phone.isOn('/pages/sport/model')
  expect(await stream.evaluate(({ active }) => active)).toBe(false)

  // The phone asks whether the app may use the camera. The user allows it only after they have left the page.
  const phoneAsks = await page.evaluateHandle(() => {
    const { mediaDevices } = navigator
    const open = mediaDevices.getUserMedia.bind(mediaDevices)
    let allow = () => {}
    const answer = new Promise<void>(heard => (allow = heard))
    const stream = answer.then(() => open({ video: true }))
    mediaDevices.getUserMedia = () => stream
    return { allow, stream }
  })
  await phone.tap('开始运动')
  await phone.sees('正在打开相机')
  await phone.back()
  await phone.isOn('/pages/sport/model')
  const late = await phoneAsks.evaluateHandle(({ allow, stream }) => (allow(), stream))
  await expect.poll(() => late.evaluate(({ active }) => active)).toBe(false)

  // The page must not save a result that only its address contains. If it did, it would do so before this request.
  const asks = page.waitForRequest(/Home\/index/)
  await page.evaluate(() => void (location.hash = '/pages/sport/finish?num=99999&name=深蹲&accomplish=true'))
  await phone.sees('99999')
  await asks
  expect(saved).toBe(0)
})
