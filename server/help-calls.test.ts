// @vitest-environment node
import { expect, test } from 'vitest'
import { eventOf } from './data/events/events'
import { sampleUsers } from './data/people/people'
import { placeOf } from './map/ground'
import { dutyAt } from './data/raceday/staff'
import { callForHelp, currentTask } from './data/raceday/tasks'

const { lu, zhou, zhe, man, yue } = sampleUsers
const today = eventOf(6)
const near = placeOf([10, 10])
const callOf = ({ id }: { id: number }) => currentTask(dutyAt(id, today.id))?.call

test('sends a call for help to the nearest available doctor', () => {
  expect(callForHelp(today, zhe.id, near, '文津桥')).toBe(true)
  expect(callOf(lu)?.person).toBe(zhe.id)
  expect(callForHelp(today, zhe.id, placeOf([500, 10]), '海棠桥')).toBe(true)
  expect(currentTask(dutyAt(lu.id))).toMatchObject({ content: expect.stringContaining('海棠桥') })

  expect(callForHelp(today, man.id, near)).toBe(true)
  expect(callOf(zhou)?.person).toBe(man.id)

  const now = Date.now()
  const leave = { from: new Date(now - 1000), to: new Date(now + 60_000), reason: '', images: [] }
  for (const { id } of [lu, zhou]) dutyAt(id).leaves.push(leave)
  expect(callForHelp(today, yue.id, near)).toBe(false)
})
