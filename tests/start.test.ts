import { expect, test } from 'vitest'
import { visit } from './visit'

test('a broken session in storage harms nothing', async () => {
  const { phone } = await visit('', { storage: { lifeData: '{"vuex_token":' } })
  await phone.isOn('pages/index/index')
})

test('comes back three pages deep after a reload', async () => {
  const { page, phone } = await visit('', { signedIn: true })
  await phone.isOn('pages/index/index')
  await phone.tap('help')
  await phone.isOn('pages/my/help')
  await phone.reload()
  await phone.isOn('pages/my/help')
  expect(page.url()).toContain('#/pages/my/help?id=3')
  await phone.back()
  await phone.isOn('pages/index/index')
})
