import { expect, it, vi } from 'vitest'
import { Refusal } from '../api/failures'
import { fetchOrderStage } from './order-stages'

const bills = vi.hoisted(() => vi.fn())
vi.mock('../api/shop', () => ({ shop: { bills } }))

const bill = (type: string, service_ids: number) => ({ data: [{ type, service_ids }] })

it.each([
  ['the newest recharge is the one of before', 'recharge:7', bill('recharge', 7), 'unpaid'],
  ['it has moved on to the second page', 'recharge:7', bill('pay', 9), 'unpaid'],
  ['there is another', 'recharge:7', bill('recharge', 8), 'done'],
  ['there is a first', 'recharge:0', bill('recharge', 8), 'done'],
  ['there is none', 'recharge:0', new Refusal('暂无数据'), 'unpaid'],
] as const)('a recharge stands as the bills say: %s', async (_, name, answer, stage) => {
  bills.mockImplementationOnce(async () => {
    if (answer instanceof Refusal) throw answer
    return answer
  })
  expect(await fetchOrderStage(name)).toBe(stage)
})

it('no bills to be seen say nothing of a recharge', async () => {
  bills.mockRejectedValueOnce(new Refusal('系统维护中'))
  await expect(fetchOrderStage('recharge:7')).rejects.toThrow('系统维护中')
})
