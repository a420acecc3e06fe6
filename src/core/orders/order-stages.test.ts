import { expect, it, vi } from 'vitest'
import { Refusal } from '../api/failures'
import { fetchOrderStage } from './order-stages'

const bills = vi.hoisted(() => vi.fn())
vi.mock('../api/shop', () => ({ shop: { bills } }))

const bill = (type: string, service_ids: number) => ({ data: [{ type, service_ids }] })

it.each([
  ['there is no newer top-up', 'recharge:7', bill('recharge', 7), 'unpaid'],
  ['the latest bills show no top-up', 'recharge:7', bill('pay', 9), 'unpaid'],
  ['there is a newer top-up', 'recharge:7', bill('recharge', 8), 'done'],
  ['there is a first top-up', 'recharge:0', bill('recharge', 8), 'done'],
  ['there are no bills', 'recharge:0', new Refusal('暂无数据'), 'unpaid'],
] as const)('finds out from the latest bills whether a top-up is paid: %s', async (_, name, answer, stage) => {
  bills.mockImplementationOnce(async () => {
    if (answer instanceof Refusal) throw answer
    return answer
  })
  expect(await fetchOrderStage(name)).toBe(stage)
})

it("throws an error if the servers don't say whether a top-up is paid", async () => {
  bills.mockRejectedValueOnce(new Refusal('系统维护中'))
  await expect(fetchOrderStage('recharge:7')).rejects.toThrow('系统维护中')
})
