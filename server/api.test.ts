// @vitest-environment node
import { describe, expect, it, vi } from 'vitest'
import { endpoints, listOf, open, paged, recordOf, refuse, say, serve, replyWithBody } from './api'

const answer = serve([
  endpoints({
    'GET /api/echo': open(({ fields }) => fields),
    'POST /api/echo': open(({ fields, files }) => ({ ...fields, files: files.map(({ name }) => name) })),
    'GET /api/Mine/name': ({ user }) => user.nickname,
    'POST /api/full': open(() => refuse('名额已满', { data: { left: 0 } })),
    'POST /api/said': open(() => say('提交成功')),
    'POST /api/bare': open(() => replyWithBody({ image: 'a.png' })),
    'POST /api/broken': open(() => {
      throw new Error('no such record')
    }),
  }),
])
const ask = async (path: string, options?: RequestInit) => {
  const response = await answer(new Request(`http://city${path}`, options))
  return { status: response.status, body: await response.json() }
}
const json = (body: string) => ({ method: 'POST', body, headers: { 'content-type': 'application/json' } })

describe('the mock server', () => {
  it('reads the same fields from query, form and JSON', async () => {
    const form = new FormData()
    form.append('id', '7')
    form.append('image[]', new File(['x'], 'a.png'))

    expect((await ask('/api/echo?id=7&name=%E9%B9%AD')).body.data).toEqual({ id: '7', name: '鹭' })
    expect((await ask('/api/echo', { method: 'POST', body: new URLSearchParams({ id: '7' }) })).body.data.id).toBe('7')
    expect((await ask('/api/echo', { method: 'POST', body: form })).body.data).toEqual({ id: '7', files: ['a.png'] })
    const { data } = (await ask('/api/echo', json('{"id":7,"ids":[1,2],"user":{"age":30},"none":null}'))).body
    expect([data.id, listOf(data.ids), recordOf(data.user), data.none]).toEqual([
      '7',
      ['1', '2'],
      { age: '30' },
      undefined,
    ])
  })

  it('finds an endpoint despite upper case and doubled slashes in the path', async () => {
    expect((await ask('//API//mine/Name/', { headers: { token: 'sample-qing' } })).body.data).toBe('许青禾')
  })

  it.each([
    ['code 401 if the request contains no token', '/api/mine/name', {}, 200, { code: 401, success: false }],
    ['code 401 if the token is unknown', '/api/mine/name', { headers: { token: 'x' } }, 200, { code: 401 }],
    [
      'code 0 and the reason if an endpoint refuses',
      '/api/full',
      { method: 'POST' },
      200,
      { code: 0, success: false, msg: '名额已满', data: { left: 0 } },
    ],
    ['code 1 and a message', '/api/said', { method: 'POST' }, 200, { code: 1, success: true, msg: '提交成功' }],
    ['an endpoint’s own body in place of the usual one', '/api/bare', { method: 'POST' }, 200, { image: 'a.png' }],
  ])('sends %s', async (_, path, options, status, body) => {
    expect(await ask(path, options)).toMatchObject({ status, body })
  })

  it('logs the path and the field names of a request to a missing endpoint, but no values', async () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
    expect((await ask('/api/unknown', json('{"password":"123456"}'))).status).toBe(404)
    expect(warn.mock.lastCall?.[0]).toBe('No endpoint for POST /api/unknown (password)')
  })

  it('replies with status 500 if an endpoint throws an error, and with 400 if the body is malformed', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {})
    expect((await ask('/api/broken', { method: 'POST' })).status).toBe(500)
    expect((await ask('/api/echo', json('{"id":'))).status).toBe(400)
    const headers = { 'content-type': 'multipart/form-data; boundary=x' }
    expect((await ask('/api/echo', { method: 'POST', body: '--x', headers })).status).toBe(400)
  })

  it('splits lists into pages', () => {
    const rows = [1, 2, 3, 4, 5]
    expect(paged(rows, { page: '3', limit: '2' })).toMatchObject({ data: [5], total: 5, current_page: 3, last_page: 3 })
    expect(paged(rows, { page: '0' }).data).toEqual(rows)
    expect(paged([], {})).toMatchObject({ data: [], current_page: 1, last_page: 1 })
  })
})
