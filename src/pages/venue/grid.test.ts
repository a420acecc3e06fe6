import { expect, test } from 'vitest'
import type { GridPick } from './booking'
import { chosenIn, readDay, type Cell } from './grid'

/** A day with two courts and three times. The second time is closed. */
const config = JSON.stringify({
  money: {
    whole: [
      [50, 60],
      [50, 60],
      ['30.5', 70],
    ],
  },
  time: {
    whole: [
      { start_time: '08:00', end_time: '09:00' },
      { start_time: '', end_time: '' },
      { start_time: '10:00', end_time: '11:00' },
    ],
  },
})
const day = { date: '2026-12-24', riqi: '12-24', weekdata: '周四', config }
const cellsOf = (...states: (number | string)[]) => states.map((status): Cell => ({ status, integral: 2 }))
const cells = cellsOf(0, 1, 0, 0, '1', 0)
const statesOf = (cells?: Cell[], picks: GridPick[] = []) =>
  readDay(day, cells, picks).slots.map(slot => slot.cells.map(({ state }) => state).join())

test('shows no courts for a closed hour', () => {
  expect(statesOf(cells)).toEqual(['free,sold', '', 'sold,free'])
  expect(readDay(day, cells, []).fields).toEqual(['1号场地', '2号场地'])
})

test('shows a court as free only if the servers say so', () => {
  expect(statesOf()).toEqual(['unknown,unknown', '', 'unknown,unknown'])
  expect(statesOf(cellsOf(0))).toEqual(['free,unknown', '', 'unknown,unknown'])
  expect(readDay({ ...day, config: '' }, cells, [])).toEqual({ fields: [], slots: [] })
})

test('marks a chosen court as taken if another user has booked it', () => {
  const picks = [
    { slot: 2, field: 1 },
    { slot: 2, field: 0 },
    { slot: 1, field: 0 },
  ]
  expect(statesOf(cells, picks)[2]).toBe('chosen,chosen')
  const chosen = chosenIn(readDay(day, cells, picks), cells, picks)
  expect(chosen.map(({ isGone }) => isGone)).toEqual([false, true])
  expect(chosen[1]!.cell).toEqual({
    time: { startTime: '10:00', endTime: '11:00' },
    field: '1号场地',
    unitPrice: '30.5',
    index: 2,
    integral: 2,
  })
})
