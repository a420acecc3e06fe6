import { expect, test } from 'vitest'
import { factsOf } from './bills'

test('shows words in place of the codes in a bill, and nothing for an empty code', () => {
  const facts = (record: object) => factsOf(record).flatMap(([, fact]) => fact || [])
  expect(facts({ refund_type: 0, reason: '6' })).toEqual(['无需退货', '假冒品牌'])
  expect(facts({ type: 'alipay', refund_type: '', reason: null })).toEqual(['支付宝'])
})
