import { isRequestedFile } from './app-files'

/**
 * A service worker that stores every file of the app when it is loaded, so that the app always starts, even offline. A
 * newer build replaces the stored one only when all its files are stored.
 */
declare const self: {
  clients: { claim(): Promise<void> }
  skipWaiting(): Promise<void>
  addEventListener(name: 'install' | 'activate', heard: (event: WaitingEvent) => void): void
  addEventListener(name: 'fetch', heard: (event: RequestEvent) => void): void
  addEventListener(name: 'message', heard: (event: WaitingEvent & MessageEvent<string[]>) => void): void
}
interface WaitingEvent {
  waitUntil(done: Promise<unknown>): void
}
interface RequestEvent extends WaitingEvent {
  request: Request
  respondWith(response: Promise<Response>): void
}

/** If the newest start page takes longer, the app starts with the stored one. */
const MAX_WAIT_MS = 4000

// A newer service worker takes over at once. The first one also serves the page that has installed it, without a
// reload.
self.addEventListener('install', event => event.waitUntil(self.skipWaiting()))
self.addEventListener('activate', event => event.waitUntil(self.clients.claim()))

const isAppFile = (path: string) => /^\/(assets|static)\//.test(path)

self.addEventListener('fetch', event => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  // Leaves these requests to the browser. A `range` means that it loads a sound in parts, which can't be stored.
  if (origin !== location.origin || request.method !== 'GET' || request.headers.has('range')) return
  if (isAppFile(pathname)) event.respondWith(fileFromCache(request))
  else if (pathname !== '/') return
  else if (request.mode === 'navigate') {
    const newest = fetchStart(request)
    event.respondWith(startPage(newest))
    event.waitUntil(newest.catch(() => {}))
  } else event.respondWith(storeStartPage(event))
})

// Stores the files that a page has loaded without the service worker. The page sends their addresses.
self.addEventListener('message', event => {
  const { data: files, ports } = event
  event.waitUntil(storeFiles(files).finally(() => ports[0].postMessage('done')))
})

async function storeFiles(files: string[]) {
  for (const file of files) {
    const { origin, pathname } = new URL(file)
    if (origin !== location.origin || !isAppFile(pathname)) continue
    // Takes the file from the browser's cache, if it is there. Reads it to its end, as it isn't stored otherwise.
    await fileFromCache(new Request(file, { cache: 'force-cache' }))
      .then(response => response.blob())
      .catch(() => {})
  }
}

/**
 * Opens the cache; undefined if the phone has no room or forbids storing. The app then loads everything from the
 * network.
 */
const openCache = () => caches.open('app').catch(() => undefined)
const cachedStartPage = async () => (await openCache())?.match('/')

/** Resolves when all files that have been loaded so far are stored. */
let storing: Promise<unknown> = Promise.resolve()

/**
 * Returns a file from the cache. If it isn't there, loads and stores it. A script never changes under the same name,
 * and pictures only change with a new build.
 */
async function fileFromCache(request: Request | string) {
  const url = typeof request === 'string' ? request : request.url
  const store = await openCache()
  // A retry bypasses the cache: the stored file may be incomplete, if its upload to the server was interrupted.
  const isAnew = typeof request !== 'string' && request.cache === 'reload'
  const kept = isAnew ? undefined : await store?.match(url)
  if (kept && isRequestedFile(kept)) return kept
  let response = await fetch(request)
  // The browser's own cache may hold a web page in place of this file, so this tries again without that cache.
  if (!isRequestedFile(response)) response = await fetch(url, { cache: 'reload' })
  const copy = response.clone()
  if (isRequestedFile(response)) storing = Promise.all([storing, store?.put(url, copy).catch(() => {})])
  return response
}

const filesOf = (page: string) => page.match(/\/assets\/[^"]+/g) ?? []

/**
 * Loads the newest start page. If the phone has an older one, also loads the files that the new one needs. Fails if any
 * are missing or incomplete, as in the middle of a release, or if it names none, as a notice of maintenance.
 */
async function fetchStart({ url }: Request) {
  const page = await fetch(url, { cache: 'no-cache', redirect: 'manual' })
  if (!page.ok || !(await cachedStartPage())) return page
  const files = await Promise.all(filesOf(await page.clone().text()).map(fileFromCache))
  // Reads them to their ends, which on a weak network arrive much later than the responses, or never.
  await Promise.all(files.map(file => file.blob()))
  if (files.length && files.every(isRequestedFile)) return page
  throw new Error('The newest app is not complete')
}

/** Returns the newest start page or, if the server is broken or slow, the stored one. */
async function startPage(newest: Promise<Response>) {
  const kept = await cachedStartPage()
  if (!kept) return newest
  const timeout = new Promise<Response>(resolve => setTimeout(resolve, MAX_WAIT_MS, kept))
  return Promise.race([newest.then(page => (page.ok ? page : kept)), timeout]).catch(() => kept)
}

/**
 * Stores the start page. The running app requests it when it has loaded all that it needs, and names its script in the
 * header `running-app`. If the server has a newer build by then, nothing is stored: the newer start page is only stored
 * when the newer build runs.
 */
async function storeStartPage(event: RequestEvent) {
  const page = await fetch(event.request, { cache: 'no-cache' })
  const running = event.request.headers.get('running-app')
  const store = await openCache()
  if (!page.ok || !store || !running) return page
  const text = await page.clone().text()
  if (!text.includes(running)) return page
  await storing
  const files = await Promise.all(filesOf(text).map(file => store.match(file)))
  if (!files.length || !files.every(file => file && isRequestedFile(file))) return page
  const stored = await (await store.match('/'))?.text()
  if (stored === undefined || stored === text) await store.put('/', page.clone())
  else event.waitUntil(replaceBuild(store, page.clone()))
  return page
}

/** Name of a built file without the part that differs for each build. */
const stableName = (path: string) => path.replace(/^.*\/|-[\w-]{8}(?=\.\w+$)/g, '')

/**
 * Replaces the stored build by a new one. First loads the new version of each stored file and all that it imports, so
 * that the pages that the user has opened still open offline. Only a page that needs a further style sheet must be opened
 * online once. If the phone stops this or loses the network, the older build is still complete, and the next start
 * continues.
 */
async function replaceBuild(store: Cache, page: Response) {
  const paths = (await store.keys()).map(({ url }) => new URL(url).pathname)
  const names = new Set(paths.map(stableName))
  const needed = new Set<string>()
  const texts = [await page.clone().text()]
  // The loop also runs over texts that are added meanwhile: a file that is needed may name others.
  for (const text of texts)
    for (const [, isImported, file] of text.matchAll(/((?:from|import)"\.\/)?([\w.-]+-[\w-]{8}\.\w+)/g)) {
      const path = `/assets/${file}`
      // Other files are only loaded on demand, such as pages that the user may never have opened.
      if (needed.has(path) || !(isImported || names.has(stableName(file)))) continue
      needed.add(path)
      texts.push(await (await fileFromCache(path)).text())
    }
  await store.put('/', page)
  for (const path of paths) if (path.startsWith('/assets/') && !needed.has(path)) await store.delete(path)
  for (const path of paths) {
    if (!path.startsWith('/static/')) continue
    const picture = await fetch(path, { cache: 'no-cache' }).catch(() => undefined)
    if (picture && isRequestedFile(picture)) await store.put(path, picture)
  }
}
