import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { useMatchOrder } from './match-order'

const servers = vi.hoisted(() => ({ create: vi.fn(), orders: [] as { orderid: string; pack: string }[] }))
vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  usePage: () => ({ route: { path: 'pages/order' } }),
  useDraft: (start: object) => start,
  hasUserLeft: () => false,
  savePages: () => {},
}))
vi.mock('@/core/api/addon', async () => {
  const { waitIfHeld: pass } = await import('@/core/api/held')
  const about = { status: 0, match: { title: '半马' }, batch: { name: '半程组' } }
  return {
    addon: {
      orderCreate: async (wanted: object) => servers.create(await pass('orderCreate', wanted)),
      orderList: () => ({ rows: servers.orders.map(({ orderid }) => ({ orderid, ...about })) }),
      orderInfo: ({ orderid }: { orderid: string }) => ({
        status: 0,
        material: { title: servers.orders.find(order => order.orderid === orderid)?.pack },
      }),
    },
  }
})

test.each([
  ['order received', '基础包', 'arrived'],
  ['order for another race pack received', '纪念包', 'new'],
  ['only an older order received', undefined, 'new'],
])('after a lost reply, repeats an order only if the servers have not received it: %s', async (_, arrived, orderid) => {
  servers.orders = [{ orderid: 'earlier', pack: '基础包' }]
  servers.create
    .mockReset()
    .mockImplementationOnce(() => {
      if (arrived) servers.orders.unshift({ orderid: 'arrived', pack: arrived })
      throw new HttpFailure('request:fail')
    })
    .mockResolvedValue({ orderid: 'new' })
  const order = useMatchOrder({
    match_id: '1',
    is_cert: 0,
    taskImg: '',
    tranches: { id: 3, name: '半程组' },
    shortage: { id: 2, tittle: '基础包', site: '', price: '80.00' },
  })
  await expect(order('80.00', '半马')).rejects.toThrow('没有收到回复')
  expect(await order('80.00', '半马')).toEqual({ orderid, isDone: false })
})
