import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { useMatchOrder } from './match-order'

const orderCreate = vi.hoisted(() => vi.fn())
vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  usePage: () => ({ route: { path: 'pages/order' } }),
  useDraft: (start: object) => start,
  savePages: () => {},
}))
vi.mock('@/core/api/addon', () => ({
  addon: {
    orderCreate,
    orderList: () => ({
      rows: [{ orderid: 'earlier', status: 0, match: { title: '半马' }, batch: { name: '半程组' } }],
    }),
    orderInfo: () => ({ status: 0, material: { title: '基础包' } }),
  },
}))

test.each([
  ['基础包', 'earlier'],
  ['纪念包', 'new'],
])('after a reply that got lost, the order for the %s is the %s one', async (tittle, orderid) => {
  orderCreate.mockReset().mockRejectedValueOnce(new HttpFailure('request:fail')).mockResolvedValue({ orderid: 'new' })
  const order = useMatchOrder({
    match_id: '1',
    is_cert: 0,
    taskImg: '',
    tranches: { id: 3, name: '半程组' },
    shortage: { id: 2, tittle, site: '', price: '80.00' },
  })
  await expect(order('80.00', '半马')).rejects.toThrow('没有收到回复')
  expect(await order('80.00', '半马')).toEqual({ orderid, isDone: false })
})
