// @vitest-environment node
import { expect, test, vi } from 'vitest'

vi.stubEnv('REPLIES', 'loose')
const { endpoints, open, refuse, say, serve } = await import('./api')

const row = { id: 3, spots: [{ lat: 31.2 }] }
const answer = serve([
  endpoints({
    'GET /api/list': open(() => [row]),
    'POST /addons/match/pass_code/create': open(() => {}),
    'GET /api/none': open(() => []),
    'GET /api/page': open(() => ({ data: [], total: 0, last_page: 1 })),
    'POST /api/done': open(() => {}),
    'POST /api/said': open(() => say('提交成功')),
    'POST /api/full': open(() => refuse('名额已满')),
    'GET /api/v1/kvra/News/list': open(() => [row]),
    'POST /api/fenwshop/user/refresh': ({ user }) => user.id,
    'POST /api/om/Match/detail': open(() => ({ id: 3, group: [{ id: 1 }] })),
  }),
])
const texts = { id: '3', spots: [{ lat: '31.2' }] }

test.each([
  ['sends numbers as text', 'GET /api/list', { code: 1, data: [texts] }],
  ['refuses a request instead of returning an empty list', 'GET /api/none', { code: 0, data: null }],
  ['refuses a request instead of returning an empty page of a list', 'GET /api/page', { code: 0, data: null }],
  ['still confirms success if an endpoint returns nothing', 'POST /api/done', { code: 1 }],
  ['still confirms success if an endpoint returns a message', 'POST /api/said', { code: 1, msg: '提交成功' }],
  ['leaves a refusal unchanged', 'POST /api/full', { code: 0, msg: '名额已满' }],
  ['sends code 200 for success where the app accepts any', 'GET /api/v1/kvra/News/list', { code: 200, data: [texts] }],
  ['leaves out optional fields', 'POST /api/om/Match/detail', { data: { group: [{ id: '1' }] } }],
])('when imitating the inexact replies of real servers, the mock server %s', async (_, call, reply) => {
  const [method, path] = call.split(' ')
  const told = await (await answer(new Request(`http://city${path}`, { method }))).json()
  expect(told).toMatchObject(reply)
  if (path!.includes('/om/')) expect(told.data).not.toHaveProperty('id')
})

test('imitates real servers that fail at the first request for an event pass, but not at the second', async () => {
  const ask = async () =>
    (await answer(new Request('http://city/addons/match/pass_code/create', { method: 'POST' }))).json()
  expect([await ask(), await ask()]).toMatchObject([{ code: 500 }, { code: 1 }])
})

test('imitates real shop servers that report an expired session only by the HTTP status', async () => {
  const response = await answer(new Request('http://city/api/fenwshop/user/refresh', { method: 'POST' }))
  expect([response.status, (await response.json()).code]).toEqual([401, undefined])
})
