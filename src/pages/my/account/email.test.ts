import { expect, it } from 'vitest'
import { isEmail } from './email'

it.each([
  ['xu.qing_he@mail.example.cn', true],
  ['xu@my-mail.example.com', true],
  ['@a.cn', true],
  ['a-b@c.cn', false],
  ['xu@my--mail.cn', false],
  ['xu@mail', false],
  ['xu@mail.c', false],
  ['xu@qing@mail.cn', false],
  ['xu@mail.cn ', false],
])('%s is an address: %s', (text, isOne) => expect(isEmail(text)).toBe(isOne))

it('takes no longer for what only looks like one', () => {
  const start = performance.now()
  isEmail(`xu@${'a'.repeat(20_000)}`)
  expect(performance.now() - start).toBeLessThan(500)
})
