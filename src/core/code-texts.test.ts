import { expect, it } from 'vitest'
import { bookingCode, orderCode } from './code-texts'

it('a venue reads the orders that are shown there, and nothing else', () => {
  expect(orderCode.read(orderCode.write({ id: '57', kind: '2' }))).toEqual({ id: '57', kind: '2' })
  for (const text of ['57', '57&3', '57&', '&1', 'https://a.cn/?id=57&1', ''])
    expect(orderCode.read(text), text).toBeUndefined()
})

it('an instructor reads bookings, and takes no order of a venue for one', () => {
  expect(bookingCode.read(bookingCode.write('57'))).toBe('57')
  expect(bookingCode.read('57&1')).toBeUndefined()
})
