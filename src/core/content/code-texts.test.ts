import { expect, it } from 'vitest'
import { bookingCode, cabinetCode, orderCode } from './code-texts'

it('a venue reads the orders that are shown there, and nothing else', () => {
  expect(orderCode.read(orderCode.write({ id: '57', kind: '2' }))).toEqual({ id: '57', kind: '2' })
  for (const text of ['57', '57&3', '57&', '&1', 'https://a.cn/?id=57&1', ''])
    expect(orderCode.read(text), text).toBeUndefined()
})

it('an instructor reads bookings, and takes no order of a venue for one', () => {
  expect(bookingCode.read(bookingCode.write('57'))).toBe('57')
  expect(bookingCode.read('57&1')).toBeUndefined()
})

it.each([
  ['https://a.cn/locker?id=LZ01&time=19:30&token=a+b%2F=&id=7', ['LZ01', '19:30', 'a+b%2F=&id=7']],
  ['id=LZ01&time=&token=a', undefined],
  ['id=LZ01&time=19:30', undefined],
  ['id=&time=19:30&token=a', undefined],
])('a cabinet is asked with what its code says, sign by sign: %s', (text, parts) => {
  const [device_id, date, qrcode_token] = parts ?? []
  expect(cabinetCode.read(text)).toEqual(parts && { device_id, date, qrcode_token })
})
