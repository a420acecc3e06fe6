import { expect, test } from 'vitest'
import { parseIdNumber } from './id-card'

test.each([
  ['47010219800229413X', { birthday: '1980-02-29', sex: '男' }],
  ['65310120110509002x', { birthday: '2011-05-09', sex: '女' }],
  // Two digits that changed places, a wrong last digit, a day that doesn't exist, one in the future, and a passport.
  ['47010219800292413X', undefined],
  ['470102198002294139', undefined],
  ['470102199802301146', undefined],
  ['470102209804121143', undefined],
  ['E12345678', undefined],
])('reads birthday and sex from the identity number %s: %j', (number, told) =>
  expect(parseIdNumber(number)).toEqual(told),
)
