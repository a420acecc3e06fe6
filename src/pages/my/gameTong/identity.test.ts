import { expect, test } from 'vitest'
import { cardOnPass, nameOnPass } from './identity'

test('hides all but the last character of a name, and the middle of an identity number', () => {
  expect(['', '禾', '青禾', '许青禾'].map(nameOnPass)).toEqual(['', '禾', '* 禾', '* * 禾'])
  expect(['', '470102199804121147', '470102980412114'].map(cardOnPass)).toEqual([
    '',
    '470***********1147',
    '470***********4',
  ])
})
