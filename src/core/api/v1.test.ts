import { expect, test, vi } from 'vitest'
import { request } from '@/platform/http'
import { vuex } from '../session'
import { api } from './v1'

vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: vi.fn() }))

const FORM = 'application/x-www-form-urlencoded'

test.each([
  [
    'arguments by their order',
    () => api.submitScore(5, 4),
    'GET',
    'v1/kvra/Instructor/submitScore',
    FORM,
    { id: 5, score: 4 },
  ],
  ['JSON', () => api.dynamicRead([1, 2]), 'POST', 'v1/Notification/dynamicRead', 'application/json', { ids: [1, 2] }],
  ['a record of the caller’s', () => api.getNoticeDetail({ id: 3 }), 'POST', 'home/notic_detial', FORM, { id: 3 }],
  ['nothing', () => api.mycount(), 'POST', 'v1/my/Medal/mycount', FORM, {}],
])('sends %s', (_, call, method, path, type, data) => {
  vuex('vuex_token', 'a')
  void call()
  const header = { 'content-type': type, token: 'a' }
  expect(request).toHaveBeenLastCalledWith({ url: `/api/${path}`, method, header, data })
})
