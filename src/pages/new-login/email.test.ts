import { expect, test } from 'vitest'
import { emailPattern } from './email'

test.each([
  ['qing.he+run@mail-1.example.com.cn', true],
  ['写信到 qinghe@example.com 就好', true],
  ['qinghe@example', false],
  ['@example.com', false],
  ['', false],
])('%j holds an address: %s', (text, holds) => {
  expect(emailPattern.test(text)).toBe(holds)
})
