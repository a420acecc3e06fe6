import { expect, test } from 'vitest'
import { createOutbox } from './outbox'

test('an item that can’t be sent does not hold up the items after it', async () => {
  const arrived: number[] = []
  let isLost = false
  const waiting: { time: number }[] = []
  const outbox = createOutbox(waiting, async ({ time }) => {
    if (isLost || time === 2) throw new Error('No answer')
    arrived.push(time)
  })
  for (const time of [1, 2, 3, 4]) outbox.add({ time })
  expect([await outbox.settle(), arrived]).toEqual([true, [1, 3, 4]])

  isLost = true
  for (const time of [5, 6]) outbox.add({ time })
  expect([await outbox.settle(), waiting.length]).toEqual([false, 2])
  isLost = false
  expect([await outbox.settle(), arrived]).toEqual([true, [1, 3, 4, 5, 6]])
})

test('marks the second position as the beginning of a run if the first can’t be sent', async () => {
  const arrived: (string | undefined)[] = []
  let tries = 0
  const outbox = createOutbox<{ time: number; type?: string }>([{ time: 1, type: 'bind' }], async ({ type }) => {
    if (!tries++) throw new Error('No answer')
    arrived.push(type)
  })
  for (const time of [2, 3]) outbox.add({ time, type: 'msg' })
  await outbox.settle()
  expect(arrived).toEqual(['bind', 'bind', 'msg'])
})

test('marks the first position that the servers accept as the beginning of a run', async () => {
  const arrived: (string | undefined)[] = []
  const outbox = createOutbox<{ time: number; type?: string }>([], async ({ time, type }) => {
    if (time < 3) return false
    return arrived.push(type)
  })
  outbox.add({ time: 1, type: 'bind' })
  await outbox.settle()
  for (const time of [2, 3, 4]) outbox.add({ time, type: 'msg' })
  await outbox.settle()
  expect(arrived).toEqual(['bind', 'msg'])
})
