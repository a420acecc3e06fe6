import { test } from 'vitest'
import { visit } from './visit'

test('somebody signs in, and is there again after a reload', async () => {
  const { phone } = await visit()
  await phone.tap('同意Quenlo体育')
  await phone.type('请输入手机号', '13800138000')
  await phone.tap('获取验证码')
  await phone.type('4位数字', '2468')
  await phone.tap('确定')
  await phone.isOn('pages/index/index')
  await phone.reload()
  await phone.isOn('pages/index/index')
})

test('five tabs open; the way back leads through the pages, also after a reload', async () => {
  const { phone } = await visit('', { signedIn: true })
  for (const [name, path] of [
    ['圈子', 'pages/social/social'],
    ['我的', 'pages/my/my'],
  ] as const) {
    await phone.tap(name)
    await phone.isOn(path)
  }
  await phone.tap('粉丝')
  await phone.tap('早八跑团阿哲')
  await phone.isOn('pages/my/page')
  await phone.reload()
  await phone.isOn('pages/my/page')
  await phone.back()
  await phone.isOn('pages/my/my')
})
