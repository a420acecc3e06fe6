import { expect, test } from 'vitest'
import { sampleUsers } from '../server/data/people/people'
import { instructorOf, timesOf } from '../server/data/places/instructors'
import { cameraVideoOfCode } from './camera-video'
import { visit } from './visit'

test("a pupil's booking of the last place in a lesson is sent only once, although the reply gets lost", async () => {
  const { man } = sampleUsers
  const [first] = timesOf(instructorOf(2))
  const wanted = { iid: 2, book_date: first!.day, book_time: [first!.times[0]!.time], mobile: man.mobile }
  await (await visit('', { signedIn: man })).send('/api/v1/kvra/Instructor/book', wanted)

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
  await phone.loseReply('Instructor/book')
  await phone.tap('确定预约')
  await phone.sees('没有收到回复')
  await phone.tap('确定预约')
  await phone.sees('预约成功')
  expect(sent).toBe(1)

  await phone.back()
  await phone.tap('我的预约')
  // The last card is the sample lesson of today. The lesson just booked is on a later day, so it can't be completed
  // yet.
  const lessons = page.locator('.lesson-card', { hasText: '何远' })
  await lessons.nth(1).waitFor()
  await lessons.last().getByRole('button', { name: '预约码' }).tap()
  await phone.isOn('pages/fitnessInstructor/fitnessInstructor-code')
  const [, id] = /[?&]id=(\d+)/.exec(page.url())!

  const video = await cameraVideoOfCode(id!)
  const coach = await visit('/pages/my/sinceThe/sinceThe', { signedIn: sampleUsers.he, video })
  await coach.phone.tap('扫码完成履职')
  await coach.phone.sees('履职完成')
  await phone.back()
  await phone.tap('完成预约')
  await phone.tap('为指导员打个分吧')
  await phone.tap('提交')
  await phone.sees('评分成功')
})

test("an instructor can cancel a lesson only with the pupil's booking code", async () => {
  const { page, phone } = await visit('/pages/my/sinceThe/since', { signedIn: sampleUsers.man })
  await phone.tap('前往')
  await phone.tap('服务日期')
  for (const day of ['每月', '二十二日', '每周', '周一', '周四', '确定']) await phone.tap(day)
  await phone.tap('服务地点')
  await phone.tap('确定')
  await phone.tap('望潮街道')
  await phone.tap('是否上岗')
  await page.locator('dialog').getByText('是', { exact: true }).tap()
  await page.getByRole('button', { name: '确认', exact: true }).tap()
  await phone.sees('每周：周一,周四')
  // Saving the form without a change must not take the instructor off duty.
  await phone.tap('修改')
  await page.getByRole('button', { name: '确认', exact: true }).tap()

  await phone.tap('请选择百姓健身房')
  await phone.isOn('pages/my/sinceThe/PeopleGym')
  await phone.reload()
  await phone.tap('南浦百姓健身房')
  await phone.isOn('pages/my/sinceThe/sinceThe')
  await phone.sees('南浦百姓健身房')
  await phone.tap('申请挂职')
  await phone.sees('审核中')

  const pupil = await visit('/pages/fitnessInstructor/fitnessInstructor', { signedIn: sampleUsers.zhe })
  await pupil.phone.tap('林小满')
  await pupil.phone.tap('预约指导员')
  await pupil.page.getByRole('radio', { name: '13:00-14:00' }).tap()
  await pupil.phone.type('请输入您的预约电话', '13800138001')
  await pupil.phone.loseReply('Instructor/book')
  await pupil.phone.tap('确定预约')
  await pupil.phone.sees('没有收到回复')
  // The lesson is booked already, as only the reply got lost. If another day was sent now, there would be two lessons.
  await pupil.page.locator('.lesson-form .day-strip button').nth(1).tap()
  await pupil.phone.tap('确定预约')
  await pupil.phone.sees('上一次提交已经成功')
  await pupil.phone.tap('先不提交')
  await pupil.phone.back()
  await pupil.phone.misses('确定预约')
  await pupil.phone.back()
  await pupil.phone.tap('我的预约')
  await pupil.phone.tap('预约码')
  await pupil.phone.isOn('pages/fitnessInstructor/fitnessInstructor-code')
  const [, code] = /codenum=(\d{4})/.exec(pupil.page.url())!

  await phone.tap('预约记录')
  await phone.tap('取消履职')
  await phone.type('4位数字', '0000')
  await phone.tap('确认取消')
  await phone.sees('预约码错误')
  await phone.type('4位数字', code!)
  await phone.tap('确认取消')
  await phone.sees('已取消')
  await pupil.phone.back()
  await pupil.phone.sees('还没有预约')
})
