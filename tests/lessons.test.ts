import { expect, test } from 'vitest'
import { residents } from '../server/world/people'
import { filmOfCode } from './film'
import { visit } from './visit'

test('a lesson is booked once though the reply is lost, and ends when the instructor reads the code', async () => {
  const { page, phone } = await visit('/pages/fitnessInstructor/fitnessInstructor', { signedIn: true })
  await phone.tap('指导级别')
  await page.getByRole('radio', { name: '一级' }).tap()
  await phone.tap('何远')
  await phone.tap('预约指导员')
  const hour = page.getByRole('radio', { name: /^\d+:00-\d+:00$/ }).first()
  await hour.tap()
  await page.getByPlaceholder('请输入您的预约电话').fill('13800138000')

  let sent = 0
  page.on('request', request => void (sent += Number(request.url().endsWith('/Instructor/book'))))
  await page.route(
    '**/Instructor/book',
    async route => {
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )
  await phone.tap('确定预约')
  await phone.sees('没有收到回复')
  await phone.tap('确定预约')
  await phone.sees('预约成功')
  expect(sent).toBe(1)

  await phone.back()
  await phone.tap('我的预约')
  await page.locator('.lesson-card', { hasText: '何远' }).getByRole('button', { name: '预约码' }).tap()
  await phone.isOn('pages/fitnessInstructor/fitnessInstructor-code')
  const [, id] = /[?&]id=(\d+)/.exec(page.url())!

  const film = await filmOfCode(id!)
  const coach = await visit('/pages/my/sinceThe/sinceThe', { signedIn: residents.he, film })
  await coach.phone.tap('扫码完成履职')
  await coach.phone.sees('履职完成')
  await phone.back()
  await phone.tap('完成预约')
  await phone.tap('为指导员打个分吧')
  await phone.tap('提交')
  await phone.sees('评分成功')
})
