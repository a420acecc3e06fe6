import { expect, it } from 'vitest'
import { bookingCode, cabinetCode, orderCode, siteCode } from './code-texts'

it('reads the QR code of an order, and rejects any other text', () => {
  expect(orderCode.read(orderCode.write({ id: '57', kind: '2' }))).toEqual({ id: '57', kind: '2' })
  for (const text of ['57', '57&3', '57&', '&1', 'https://a.cn/?id=57&1', ''])
    expect(orderCode.read(text), text).toBeUndefined()
})

it("doesn't accept the QR code of an order as that of a booking", () => {
  expect(bookingCode.read(bookingCode.write('57'))).toBe('57')
  expect(bookingCode.read('57&1')).toBeUndefined()
})

it('reads the QR code of a supply point, and rejects those of payments and goods', () => {
  expect(siteCode.read(`${siteCode.write('12', '望潮桥补给站')}-3`)).toEqual({ id: '12', name: '望潮桥补给站' })
  for (const text of ['https://a.cn/pay-12', 'W550', '6901234567892']) expect(siteCode.read(text)).toBeUndefined()
})

it.each([
  ['https://a.cn/locker?id=LZ01&time=19:30&token=a+b%2F=&id=7', ['LZ01', '19:30', 'a+b%2F=&id=7']],
  ['id=LZ01&time=&token=a', undefined],
  ['id=LZ01&time=19:30', undefined],
  ['id=&time=19:30&token=a', undefined],
])('reads the QR code of a storage cabinet only if the code is complete: %s', (text, parts) => {
  const [device_id, date, qrcode_token] = parts ?? []
  expect(cabinetCode.read(text)).toEqual(parts && { device_id, date, qrcode_token })
})
