import { expect, test } from 'vitest'
import { visit } from './visit'

test("a user adds a training plan to today's plans, and starts an exercise from it", async () => {
  const { page, phone } = await visit('/pages/sport/sprotsPlan', { signedIn: true })
  await phone.tap('膝盖喜欢的深蹲')
  // If the servers are too busy to list the user's plans, the app must not conclude that there are none.
  await phone.refuse('planMyList', '系统繁忙，请稍后再试')
  await phone.tap('加入今日计划')
  await phone.sees('系统繁忙，请稍后再试')
  await phone.tap('加入今日计划')
  await phone.sees('今日计划已更新')
  await phone.back()

  // The new plan was added to those that the user already had. Untick these, so that only the new one is left.
  await phone.tap('定制我的今日计划')
  const tick = (title: string) => page.getByRole('checkbox', { name: title })
  for (const title of ['跳绳二十天', '半马前一周']) await tick(title).click()
  await phone.tap('完成')
  await phone.wait(1)
  await phone.isOn('pages/sport/sportPlan/mysportPlan')
  await phone.sees('慢下去，稳起来。阿岳教练的顺序。')
  expect(await page.locator('.plans li').count()).toBe(1)

  // The result must count for this plan and for the tapped exercise, so the address contains the ids of both.
  await phone.tap('开始训练')
  await phone.isOn('pages/sport/AIVideo')
  await phone.sees('深蹲')
  await phone.tap('开始')
  await phone.isOn('pages/PoseAICode/shoulderKnee3-0')
  expect(decodeURIComponent(page.url())).toMatch(/style=6&my_id=\d+&ai_id=\d+/)
})
