import { expect, test } from 'vitest'
import type { ChosenCell } from './grid'
import { isForCourts, isForTickets, itemsOf, sumOf } from './placing'
import { totalOf } from './tickets'

const cell = (field: string, hour: number, index: number): ChosenCell => ({
  time: { startTime: `0${hour}:00`, endTime: `0${hour + 1}:00` },
  field,
  unitPrice: 45,
  index,
  integral: '',
})
const chosen = [cell('12号场地', 8, 3), cell('1号场地', 7, 2)]

test('adds up prices without rounding errors', () => {
  expect(sumOf([50, '30.5'])).toBe(80.5)
  expect(sumOf([19.9, 19.9, 19.9])).toBe(59.7)
  expect(sumOf(['', 2, 3])).toBe(5)
  expect(totalOf({ sale_price: '19.90', integral: 2 }, 3)).toEqual({ yuan: 59.7, points: '+6积分' })
  expect(totalOf({ sale_price: '12.50', integral: '' }, 1)).toEqual({ yuan: '12.50', points: '' })
})

test('sends the indexes of court and time for each chosen court', () => {
  expect(itemsOf(chosen, 90).map(({ field, time, price }) => [field, time, price])).toEqual([
    [11, 3, 90],
    [0, 2, 90],
  ])
})

test('if the reply to an order got lost, recognises the order by its courts or tickets', () => {
  const order = { id: 1, order_no: '1', status: '0', total: '90.00', createtime: '' }
  const dateinfo = [
    { time: '7:00-8:00', info: '1号场地' },
    { time: '8:00-9:00', info: '12号场地' },
  ]
  const fields = { ...order, ordertype: 2, date: '2026-12-24', dateinfo }
  expect(isForCourts(fields, '2026-12-24', chosen)).toBe(true)
  expect(isForCourts({ ...fields, date: '12月24日' }, '2026-12-24', chosen)).toBe(true)
  expect(isForCourts(fields, '2026-12-25', chosen)).toBe(false)
  expect(isForCourts(fields, '2026-12-24', chosen.slice(1))).toBe(false)
  const tickets = { ...order, ordertype: 1, title: '单次票' }
  expect(isForTickets(tickets, '单次票', '30.00', 3)).toBe(true)
  expect(isForTickets(tickets, '单次票', '30.00', 2)).toBe(false)
})
