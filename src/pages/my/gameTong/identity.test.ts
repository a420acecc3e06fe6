import { expect, test } from 'vitest'
import { cardOnPass, nameOnPass } from './identity'

test('names and numbers tell as little as people need to know each other by', () => {
  expect(['', '禾', '青禾', '许青禾'].map(nameOnPass)).toEqual(['', '禾', '* 禾', '* * 禾'])
  expect(['', '470102199804121147', '470102980412114'].map(cardOnPass)).toEqual([
    '',
    '470***********1147',
    '470***********4',
  ])
})
