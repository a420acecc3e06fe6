import { expect, test } from 'vitest'
import { conditionOf, firstChoices, menusOf } from './match-filters'
import { stageAt } from './stages'

test.each([
  [9, 0, 0],
  [10, 15, 1],
  [19.5, 30, 1],
  [20, 50, 2],
  [29, 67, 2],
  [30, 84, 2],
  [30.5, 100, 3],
])(
  'at the time %d, an event with stages at the times 10, 20 and 30 shows %d percent progress',
  (now, progress, reached) => {
    expect(stageAt(now, [10, 20, 30])).toEqual({ progress, reached })
  },
)

const [status, category, , time] = menusOf([{ id: 3, title: '骑行' }], ['Quenlo市'], [2021])
test.each([
  ['by their sign-up state', status, { 'custom[signup_status]': '报名中' }, { 'custom[signup_status]': '报名中' }],
  [
    'only by choices in the open menu',
    category,
    { 'custom[signup_status]': '报名中' },
    { 'custom[category_id]': undefined },
  ],
  ['by category id', category, { 'custom[category_id]': 3 }, { 'custom[category_id]': 3 }],
  ['by year', time, { 'custom[year]': 2021 }, { 'custom[year]': 2021 }],
  ['by year and month', time, { 'custom[year]': 2021, 'custom[month]': 5 }, { 'custom[month]': '2021-5' }],
  ['by month only if a year is chosen, too', time, { 'custom[month]': 5 }, undefined],
])('filters events as the user chooses: %s', (_, menu, chosen, condition) => {
  expect(conditionOf(menu, { ...firstChoices(), ...chosen })).toEqual(condition)
})
