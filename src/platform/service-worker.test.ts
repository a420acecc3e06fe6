import { beforeEach, expect, test, vi } from 'vitest'

const page = (script: string) => `<script type="module" src="/assets/${script}.js"></script>`
const answer = (text: BodyInit, type: string) => new Response(text, { headers: { 'content-type': type } })

/** The files of the web server. Like many servers, it sends the start page if a file is missing. */
const server = new Map<string, string>()
const kept = new Map<string, Response>()
/** By path: the browser's own cache, as simulated here. `fetch` uses it unless its options name a `cache` mode. */
const held = new Map<string, Response>()
const pathOf = (url: string) => new URL(url, location.href).pathname
vi.stubGlobal('fetch', async (asked: string | { url: string }, how: RequestInit = {}) => {
  const path = pathOf(typeof asked === 'string' ? asked : asked.url)
  const file = path !== '/' && server.get(path)
  if (how.cache || !held.has(path))
    held.set(path, file ? answer(file, 'text/javascript') : answer(server.get('/')!, 'text/html'))
  return held.get(path)!.clone()
})
vi.stubGlobal('caches', {
  open: async () => ({
    match: async (url: string) => kept.get(pathOf(url))?.clone(),
    put: async (url: string, file: Response) => void kept.set(pathOf(url), file),
    keys: async () => [...kept.keys()].map(path => ({ url: new URL(path, location.href).href })),
    delete: async (url: string) => kept.delete(pathOf(url)),
  }),
})

const listen = vi.spyOn(window, 'addEventListener')
await import('./service-worker')
const listenerOf = (event: string) =>
  listen.mock.calls.find(([name]) => String(name) === event)![1] as unknown as (event: object) => void
const keep = listenerOf('fetch')
/** What the service worker did last after it had sent a response. */
let background: Promise<unknown>

/** Loads a file as a page does, through the service worker. */
async function get(path: string, mode = 'no-cors', cache = 'default', headers = {}) {
  const got = await new Promise<Response>(respondWith =>
    keep({
      request: { url: new URL(path, location.href).href, method: 'GET', mode, cache, headers: new Headers(headers) },
      respondWith,
      waitUntil: (done: Promise<unknown>) => (background = done.catch(() => {})),
    }),
  )
  return got.text()
}

beforeEach(() => {
  server.clear()
  kept.clear()
  held.clear()
})

test('never caches a web page that the server sends in place of a missing script', async () => {
  server.set('/', page('new'))
  await get('/assets/new.js')
  expect(kept.size).toBe(0)
  kept.set('/assets/new.js', answer(page('new'), 'text/html'))
  server.set('/assets/new.js', 'run()')
  expect(await get('/assets/new.js')).toBe('run()')
  expect(await kept.get('/assets/new.js')!.text()).toBe('run()')
})

test('replaces an incomplete script in the cache when the app tries to load it again', async () => {
  server.set('/assets/app.js', 'run()')
  kept.set('/assets/app.js', answer('ru', 'text/javascript'))
  expect(await get('/assets/app.js', 'cors', 'reload')).toBe('run()')
  expect(await get('/assets/app.js')).toBe('run()')
})

test('starts a new version of the app only when all its files are on the server', async () => {
  kept.set('/', answer(page('old'), 'text/html'))
  server.set('/', '维护中')
  expect(await get('/', 'navigate')).toBe(page('old'))
  server.set('/', page('new'))
  expect(await get('/', 'navigate')).toBe(page('old'))
  server.set('/assets/new.js', 'run()')
  expect(await get('/', 'navigate')).toBe(page('new'))
})

test('starts the stored version of the app if a file of the new one breaks off', async () => {
  kept.set('/', answer(page('old'), 'text/html'))
  server.set('/', page('new'))
  const broken = new ReadableStream({ start: body => body.error(new Error('Broken off')) })
  held.set('/assets/new.js', answer(broken, 'text/javascript'))
  expect(await get('/', 'navigate')).toBe(page('old'))
})

test('stores the new versions of the pages that the user has opened', async () => {
  for (const name of ['app', 'duty', 'gone']) kept.set(`/assets/${name}-11111111.js`, answer('', 'text/javascript'))
  kept.set('/', answer(page('app-11111111'), 'text/html'))
  server.set('/', page('app-22222222'))
  server.set(
    '/assets/app-22222222.js',
    'import{a}from"./new-22222222.js";import("./duty-22222222.js"),import("./other-22222222.js")',
  )
  server.set('/assets/new-22222222.js', 'export{}')
  let end = () => {}
  const slow = new ReadableStream({ start: body => void (end = () => body.close()) })
  held.set('/assets/duty-22222222.js', new Response(slow))
  await get('/', 'navigate')
  await get('/', 'cors', 'default', { 'running-app': '/assets/app-22222222.js' })
  expect(await kept.get('/')!.clone().text()).toBe(page('app-11111111'))
  end()
  const files = ['/', ...['app', 'duty', 'new'].map(name => `/assets/${name}-22222222.js`)]
  await vi.waitFor(() => expect([...kept.keys()].sort()).toEqual(files))
})

test('keeps the older version of the app if the network is lost before the new one is stored', async () => {
  kept.set('/', answer(page('app-11111111'), 'text/html'))
  kept.set('/assets/duty-11111111.js', answer('', 'text/javascript'))
  server.set('/', page('app-22222222'))
  server.set('/assets/app-22222222.js', 'import("./duty-22222222.js")')
  const broken = new ReadableStream({ start: body => body.error(new Error('Broken off')) })
  held.set('/assets/duty-22222222.js', answer(broken, 'text/javascript'))
  await get('/', 'navigate')
  await get('/', 'cors', 'default', { 'running-app': '/assets/app-22222222.js' })
  await background
  expect(await kept.get('/')!.text()).toBe(page('app-11111111'))
  expect(kept.has('/assets/duty-11111111.js')).toBe(true)
})

test('caches the app files that a page reports as loaded', async () => {
  server.set('/', page('app'))
  server.set('/assets/app.js', 'run()')
  const files = ['https://elsewhere.example/assets/app.js', '/api/user', '/assets/gone.js', '/assets/app.js']
  const data = files.map(file => new URL(file, location.href).href)
  await new Promise(postMessage => listenerOf('message')({ data, ports: [{ postMessage }], waitUntil: () => {} }))
  expect([...kept.keys()]).toEqual(['/assets/app.js'])
})
