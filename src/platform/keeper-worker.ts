import { hasArrived } from './app-files'

/**
 * Stands between the app and the network, and keeps every file that the app is made of, as it comes. Whoever has the
 * app once can always start it: a newer one takes its place only when all of that is here.
 */
declare const self: {
  clients: { claim(): Promise<void> }
  skipWaiting(): Promise<void>
  addEventListener(name: 'install' | 'activate', heard: (event: Lasting) => void): void
  addEventListener(name: 'fetch', heard: (event: Asked) => void): void
}
interface Lasting {
  waitUntil(done: Promise<unknown>): void
}
interface Asked extends Lasting {
  request: Request
  respondWith(response: Promise<Response>): void
}

/** Whoever waits longer for a newer app starts with the one that was kept, in ms. */
const PATIENCE = 4000

// A newer keeper takes over at once, and the page that brings the first need not load anew.
self.addEventListener('install', event => event.waitUntil(self.skipWaiting()))
self.addEventListener('activate', event => event.waitUntil(self.clients.claim()))

self.addEventListener('fetch', event => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  // Sounds are asked for in pieces, which can't be kept.
  if (origin !== location.origin || request.method !== 'GET' || request.headers.has('range')) return
  if (/^\/(assets|static)\//.test(pathname)) event.respondWith(once(request))
  else if (pathname !== '/') return
  else if (request.mode === 'navigate') {
    const newest = fetchStart(request)
    event.respondWith(start(newest))
    event.waitUntil(newest.catch(() => {}))
  } else event.respondWith(keepStart(event))
})

/** A phone that has no room, or lets nothing be kept, still has the network. */
const openStore = () => caches.open('app').catch(() => undefined)
const keptStart = async () => (await openStore())?.match('/')

/** What is on its way into the store. */
let storing: Promise<unknown> = Promise.resolve()

/** What is built never changes under its name; a picture does so only with the whole app. */
async function once(request: Request | string) {
  const url = typeof request === 'string' ? request : request.url
  const store = await openStore()
  // Whoever tries again wants no kept copy: an upload that broke off may have left half a file.
  const isAnew = typeof request !== 'string' && request.cache === 'reload'
  const kept = isAnew ? undefined : await store?.match(url)
  if (kept && hasArrived(kept)) return kept
  let response = await fetch(request)
  // The browser itself may have kept a page under this name.
  if (!hasArrived(response)) response = await fetch(url, { cache: 'reload' })
  const copy = response.clone()
  if (hasArrived(response)) storing = Promise.all([storing, store?.put(url, copy).catch(() => {})])
  return response
}

const filesOf = (page: string) => page.match(/\/assets\/[^"]+/g) ?? []

/** The newest start page, with the files that it begins with: in the middle of a release some may be missing. */
async function fetchStart({ url }: Request) {
  const page = await fetch(url, { cache: 'no-cache', redirect: 'manual' })
  if (!page.ok || !(await keptStart())) return page
  const files = await Promise.all(filesOf(await page.clone().text()).map(once))
  if (files.every(hasArrived)) return page
  throw new Error('The newest app is not complete')
}

/** A server that is broken or slow keeps nobody from an app that the phone has. */
async function start(newest: Promise<Response>) {
  const kept = await keptStart()
  if (!kept) return newest
  const patience = new Promise<Response>(resolve => setTimeout(resolve, PATIENCE, kept))
  return Promise.race([newest.then(page => (page.ok ? page : kept)), patience]).catch(() => kept)
}

/**
 * The running app names itself and asks for it when all that it needs has come. By then there may be a newer one, which has
 * not: that takes its place once it runs itself.
 */
async function keepStart(event: Asked) {
  const page = await fetch(event.request, { cache: 'no-cache' })
  const running = event.request.headers.get('running-app')
  const store = await openStore()
  if (!page.ok || !store || !running) return page
  const text = await page.clone().text()
  if (!text.includes(running)) return page
  await storing
  const files = await Promise.all(filesOf(text).map(file => store.match(file)))
  if (!files.length || !files.every(file => file && hasArrived(file))) return page
  const before = await (await store.match('/'))?.text()
  await store.put('/', page.clone())
  if (before !== undefined && before !== text) event.waitUntil(renew(store, text))
  return page
}

/** With another start page come other files: those that nothing names any more go, and pictures come anew. */
async function renew(store: Cache, page: string) {
  const unnamed = new Set((await store.keys()).map(({ url }) => new URL(url).pathname))
  const texts = [page]
  // It grows with every file that is found.
  for (const text of texts)
    for (const path of unnamed) {
      if (!path.startsWith('/assets/') || !text.includes(path.split('/').at(-1)!)) continue
      unnamed.delete(path)
      texts.push((await (await store.match(path))?.text()) ?? '')
    }
  for (const path of unnamed) {
    if (path.startsWith('/assets/')) await store.delete(path)
    if (!path.startsWith('/static/')) continue
    const picture = await fetch(path, { cache: 'no-cache' }).catch(() => undefined)
    if (picture && hasArrived(picture)) await store.put(path, picture)
  }
}
