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
  ['numbers are texts', 'GET /api/list', { code: 1, data: [texts] }],
  ['an empty list is refused', 'GET /api/none', { code: 0, data: null }],
  ['an empty page is refused', 'GET /api/page', { code: 0, data: null }],
  ['what was done stays done', 'POST /api/done', { code: 1 }],
  ['and so does what was said', 'POST /api/said', { code: 1, msg: '提交成功' }],
  ['a no stays one', 'POST /api/full', { code: 0, msg: '名额已满' }],
  ['another code is a yes where the app takes any', 'GET /api/v1/kvra/News/list', { code: 200, data: [texts] }],
  ['only the fields are there that must be', 'POST /api/om/Match/detail', { data: { group: [{ id: '1' }] } }],
])('%s', async (_, call, reply) => {
  const [method, path] = call.split(' ')
  const told = await (await answer(new Request(`http://city${path}`, { method }))).json()
  expect(told).toMatchObject(reply)
  if (path!.includes('/om/')) expect(told.data).not.toHaveProperty('id')
})

test('what the app soon asks again finds the servers broken at first', async () => {
  const ask = async () =>
    (await answer(new Request('http://city/addons/match/pass_code/create', { method: 'POST' }))).json()
  expect([await ask(), await ask()]).toMatchObject([{ code: 500 }, { code: 1 }])
})

test('the shop tells a lapsed session by the status alone', async () => {
  const response = await answer(new Request('http://city/api/fenwshop/user/refresh', { method: 'POST' }))
  expect([response.status, (await response.json()).code]).toEqual([401, undefined])
})
