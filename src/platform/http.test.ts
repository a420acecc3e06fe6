import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { HttpFailure, request, upload } from './http'

/** Replies with the request itself. */
const server = createServer(async (asked, answer) => {
  const parts: Buffer[] = []
  for await (const part of asked) parts.push(part as Buffer)
  if (asked.url === '/never') return
  answer.writeHead(asked.url === '/broken' && asked.method === 'GET' ? 500 : 200, {
    'Access-Control-Allow-Origin': '*',
    'Access-Control-Allow-Headers': '*, content-type, token',
    'Access-Control-Expose-Headers': '*',
    __Token__: 'next',
  })
  const { method, url, headers } = asked
  const { token = 'none' } = headers
  answer.end(
    url === '/broken' ? '<h1>502</h1>' : JSON.stringify({ method, url, token, body: `${Buffer.concat(parts)}` }),
  )
})
let root: string

beforeAll(async () => {
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  root = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => {
  server.closeAllConnections()
  server.close()
})

const fields = { b: '鸢江 & 1+1', a: 0, none: undefined, nothing: null, ids: [3, 4], filter: { shop: 1 } }
const pairs = 'b=%E9%B8%A2%E6%B1%9F%20%26%201%2B1&a=0&ids=3%2C4&filter=%7B%22shop%22%3A1%7D'
const form = 'application/x-www-form-urlencoded'

test.each([
  ['GET', 'application/json', '/list?' + pairs, ''],
  ['POST', form, '/list', pairs],
  ['POST', 'application/json', '/list', JSON.stringify(fields)],
] as const)('encodes the fields of a %s request with the content type %s', async (method, type, url, body) => {
  const answer = await request({
    url: `${root}/list`,
    method,
    header: { 'Content-Type': type, token: undefined },
    data: fields,
  })
  expect(answer).toMatchObject({ statusCode: 200, header: { __token__: 'next' } })
  expect(answer.data).toEqual({ method, url, token: 'none', body })
})

test('returns a reply as text if it is not JSON, even with status 500', async () => {
  expect(await request({ url: `${root}/broken` })).toMatchObject({ statusCode: 500, data: '<h1>502</h1>' })
})

test('fails with "request:fail" if a request is aborted or can’t be sent', async () => {
  const leaving = new AbortController()
  setTimeout(() => leaving.abort(), 50)
  const aborted = request({ url: `${root}/never`, signal: leaving.signal })
  await expect(aborted).rejects.toEqual(new HttpFailure('request:fail abort'))
  await expect(request({ url: 'http://127.0.0.1:9/' })).rejects.toThrow(/^request:fail /)
  await expect(upload({ url: root, filePath: 'file:///kept/gone.jpg', name: 'file' })).rejects.toThrow(/^request:fail /)
})
