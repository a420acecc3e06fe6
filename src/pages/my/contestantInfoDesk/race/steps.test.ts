import { expect, test } from 'vitest'
import { dueTile, BLANK_SERVICES, type Tile } from './steps'

const after = (kit: number, bagIn: number, rollCall: number, finisher = 0, bagOut = 0) => {
  const values = [kit, bagIn, rollCall, finisher, bagOut]
  return Object.fromEntries(Object.keys(BLANK_SERVICES).map((name, at) => [name, values[at]])) as typeof BLANK_SERVICES
}

test.each<[string, typeof BLANK_SERVICES, Parameters<typeof dueTile>[1], Tile['name'] | undefined]>([
  ['without a kit', after(0, 0, 0), 'ahead', '装备领取'],
  ['with the kit', after(1, 0, 0), 'ahead', '物品寄存'],
  ['with the kit and a stored bag', after(1, 1, 0), 'ahead', '检录服务'],
  ['at the start without a stored bag', after(1, 0, 1), 'ahead', '赛中导航'],
  ['at the finish', after(1, 1, 1), 'run', '完赛包领取'],
  ['with the finisher package and a stored bag', after(1, 1, 1, 1), 'run', '物品寄存'],
  ['with the finisher package, but no stored bag', after(1, 0, 1, 1), 'run', '证书成绩'],
  ['with the finisher package and the bag back', after(1, 1, 1, 1, 1), 'run', '证书成绩'],
  ['who has quit and has a stored bag', after(1, 1, 1), 'left', '物品寄存'],
  ['who has quit and has no stored bag', after(1, 0, 1), 'left', undefined],
])('highlights what a runner %s has to do next on race day', (_, services, state, due) => {
  expect(dueTile(services, state)).toBe(due)
})
