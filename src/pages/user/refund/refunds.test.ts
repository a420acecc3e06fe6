import { expect, test } from 'vitest'
import type { OrderLine, RefundApplication } from '../order/shop-orders'
import { blankRefund, refundLimitOf } from './refunds'

const line = (part: Partial<OrderLine>) =>
  ({ price: '35.00', number: 1, discount_price: '0.00', freight_price: '0.00', ...part }) as OrderLine
const application = (goods: OrderLine, part: Partial<RefundApplication> = {}): RefundApplication => ({
  order_id: 1,
  goods,
  freight_type: 1,
  goods_number: 1,
  ...part,
})

test('limits a refund to the amount paid for the goods, plus any refundable freight', () => {
  const alone = line({ actual_payment: '59.70', freight_price: '8.00' })
  expect(refundLimitOf(application(alone))).toEqual({ total: 67.7, info: '最多￥67.7，包含运费￥8.00' })

  const reduced = line({ actual_payment: '30.00', discount_price: '5.00', freight_price: '6.00' })
  const among = { goods_number: 2 }
  const info = '注意：最多￥30.00，其中总额￥35，优惠￥5.00，策略不包含运费￥6.00'
  expect(refundLimitOf(application(reduced, among))).toEqual({ total: 30, info })
  expect(refundLimitOf(application(reduced, { ...among, freight_type: '2' })).total).toBe(36)
  expect(refundLimitOf(application(line({ actual_payment: '0' }))).total).toBe(0)
})

test('bases the limit of a refund on the price of the goods if the amount paid is unknown', () => {
  const goods = line({ price: '39.00', number: '2', actual_payment: '70.20', discount_price: '7.80' })
  expect(refundLimitOf({ ...blankRefund, goods, goods_number: 1 }).total).toBe(70.2)
  const untold = { price: '19.90', number: '3', freight_price: '8.50' }
  expect(refundLimitOf({ ...blankRefund, goods: untold, goods_number: 1 }).total).toBe(68.2)
})
