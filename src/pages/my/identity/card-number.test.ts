import { expect, test } from 'vitest'
import { toldByNumber } from './card-number'

test.each([
  ['47010219800229413X', '19800229', '男'],
  ['653101201105091426', '20110509', '女'],
  ['E12345678', '', ''],
])('%s', (number, birthDate, gender) => expect(toldByNumber(number)).toEqual({ birthDate, gender }))
