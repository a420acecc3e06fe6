import { expect, test } from 'vitest'
import { faultOf, feeOf, isFor, type Withdrawal } from './withdrawal'

test('rounds the fee for a withdrawal to the cent', () => {
  const fees = [feeOf('100', 6), feeOf('0.01', 6), feeOf('', 6), feeOf('100', 0)]
  expect(fees).toEqual(['0.60', '0.00', 0, 0])
})

test('recognises a withdrawal by its amount, with or without the fee', () => {
  const rows = [
    { money: '99.40', handingfee: '0.60' },
    { money: '100.00', handingfee: '0.60' },
    { money: '100.60', handingfee: '0.00' },
  ]
  expect(rows.map(row => isFor(100, row as Withdrawal))).toEqual([true, true, false])
})

test.each([
  ['', '请填写正确金额'],
  ['.', '请填写正确金额'],
  ['0', '请填写正确金额'],
  ['999', undefined],
  ['1234.56', undefined],
  ['1234.57', '提现金额不能超过 1234.56 元'],
])('withdrawing "%s" from a balance of 1234.56 yuan gives the error %s', (amount, fault) => {
  expect(faultOf(amount, 1234.56)).toBe(fault)
})
