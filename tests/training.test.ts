import { expect, test } from 'vitest'
import { filmOf } from './film'
import { visit } from './visit'

const goal = { modelGoalNum: '3' }

test('somebody squats before the camera, is counted, and the result is saved once', { timeout: 60_000 }, async () => {
  const film = await filmOf('shoulderKnee3')
  const { page, phone } = await visit('/pages/sport/AIVideo?id=8', { signedIn: true, storage: goal, film })
  let saved = 0
  page.on('request', request => (saved += Number(request.url().includes('recordsave'))))

  await phone.tap('选择模式')
  await phone.tap('自由')
  // These pass within a second: they are looked for in every frame.
  const passing = Promise.all(
    ['识别成功', 'GO'].map(words =>
      page.waitForFunction(words => document.querySelector('.sight')?.textContent.includes(words), words, {
        timeout: 40_000,
      }),
    ),
  )
  await phone.tap('开始运动')
  await passing
  await page.locator('footer .big', { hasText: /^3$/ }).waitFor({ timeout: 40_000 })
  await phone.tap('退出')
  await phone.sees('是否放弃训练')
  await phone.tap('结束训练')
  await phone.isOn('/pages/sport/finish')
  await phone.sees('保存成功')
  await phone.reload()
  await phone.sees('恭喜你完成了')
  expect(saved).toBe(1)
})

test.each([
  ['shoulder', '俯卧撑'],
  ['support', '平板支撑'],
])('the goal of %s is reached before the camera', { timeout: 60_000 }, async (name, title) => {
  const film = await filmOf(name)
  const address = `/pages/PoseAICode/${name}-0?type=0&model=2&project_id=8`
  const { page, phone } = await visit(address, { signedIn: true, storage: goal, film })
  // Whoever lies before the phone sees themselves on the whole of it.
  expect(await page.locator('.pose-view.laid').boundingBox()).toMatchObject({ x: 0, y: 0 })
  await page.locator('[data-page="pages/sport/finish"]').waitFor({ timeout: 50_000 })
  await phone.sees(title)
  await phone.sees('恭喜你完成了')
  await phone.sees('保存成功')
})
