import { expect, test } from 'vitest'
import { visit } from './visit'

const exerciseTitles = ['深蹲', '俯卧撑', '平板支撑', '闭眼单腿站立', '坐姿体前屈']
const testList = JSON.stringify(exerciseTitles.map((title, at) => ({ project_id: String(at), number: 20, title })))
const snapinfo = JSON.stringify({ height: '176', weight: '70', sex: '1' })

test('a user can resend a finished fitness test that the servers refused', async () => {
  const { page, phone } = await visit('/pages/AiEvaluation/FitnessTest', {
    signedIn: true,
    storage: { testList, snapinfo },
  })
  const sent: unknown[] = []
  page.on('request', request => request.url().includes('saveData') && sent.push(request.postDataJSON()))
  await page.route('**/saveData*', async route => {
    await route.fetch()
    await route.fulfill({ json: { code: 1, msg: '', data: null } })
  })
  await phone.refuse('saveData', '稍后再试')
  // All five results are stored, as if the app had been closed after the last exercise.
  await phone.tap('开始测试')
  await phone.sees('已经完成5项')
  await phone.tap('接着测')
  await phone.tap('查看报告')
  await phone.sees('稍后再试')
  await phone.tap('查看报告')
  await phone.isOn('pages/AiEvaluation/FitnessHistory_details')
  await phone.sees('打败了')
  expect(sent).toHaveLength(2)
  expect(sent[1]).toMatchObject({ sex: '男', height: '176', data: JSON.parse(testList) as unknown })

  await phone.back()
  await phone.isOn('pages/AiEvaluation/FitnessTest')
  await phone.tap('开始测试')
  await phone.isOn('pages/AiEvaluation/AiTest')
  await phone.sees('下肢肌力')
  await phone.misses('恭喜你')
})

test("a user can't start a fitness test before they have chosen their sex", async () => {
  const { phone } = await visit('/pages/AiEvaluation/FitnessTest?type=2&height=176&weight=70', { signedIn: true })
  await phone.sees('70kg')
  await phone.tap('开始测试')
  await phone.sees('请填写性别')
  await phone.tap('性别：')
  await phone.tap('确定')
  await phone.sees('请选择性别')
  await phone.tap('男')
  await phone.tap('确定')
  await phone.isOn('pages/AiEvaluation/FitnessTest')
  await phone.tap('开始测试')
  await phone.isOn('pages/AiEvaluation/AiTest')
})
