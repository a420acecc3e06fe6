import { rmSync } from 'node:fs'
import { afterAll, test } from 'vitest'
import { buildApp } from './build'

// Browsers can't ask the carrier for the phone's number. With this setting, the app asks the user for the carrier's
// answer.
const dist = (process.env.DIST = buildApp({ VITE_ONE_TAP: '1' }))
afterAll(() => rmSync(dist, { recursive: true }))
const { visit } = await import('./visit')

test('a user signs in with one tap, without typing their mobile number', async () => {
  const { phone } = await visit()
  await phone.tap('本机号码一键登录')
  await phone.isOn('pages/index/index')

  const { phone: other } = await visit()
  await other.tap('其他登录方式')
  await other.misses('本机号码一键登录')
  await other.type('请输入手机号', '13800138000')
})
