/** Stands between the app and the network, and keeps every file that the app is made of, as it comes. */
declare const self: {
  clients: { claim(): Promise<void> }
  addEventListener(name: 'activate', heard: (event: { waitUntil(done: Promise<void>): void }) => void): void
  addEventListener(
    name: 'fetch',
    heard: (event: { request: Request; respondWith(response: Promise<Response>): void }) => void,
  ): void
}
export {}

/** Whoever waits longer gets what was kept, in ms. */
const PATIENCE = 4000

// The page that brings the keeper need not load anew.
self.addEventListener('activate', event => event.waitUntil(self.clients.claim()))

self.addEventListener('fetch', event => {
  const { url, method, headers } = event.request
  const { origin, pathname } = new URL(url)
  // Sounds are asked for in pieces, which can't be kept.
  if (origin !== location.origin || method !== 'GET' || headers.has('range')) return
  if (pathname.startsWith('/assets/')) event.respondWith(once(url))
  else if (pathname.startsWith('/static/')) event.respondWith(newest(url))
  else if (pathname === '/') event.respondWith(newest(url, dropOthers))
})

/** What is built never changes under its name. */
const once = async (url: string) => (await caches.match(url)) ?? newest(url)

async function newest(url: string, changed?: (page: Response, kept: Response) => Promise<void>) {
  const kept = await caches.match(url)
  try {
    const response = await fetch(url, { signal: kept && AbortSignal.timeout(PATIENCE) })
    if (!response.ok) return response
    if (kept) await changed?.(response.clone(), kept.clone())
    const copy = response.clone()
    void caches.open('app').then(store => store.put(url, copy))
    return response
  } catch (failure) {
    if (kept) return kept
    throw failure
  }
}

/** With another start page come other files. */
async function dropOthers(page: Response, kept: Response) {
  if ((await page.text()) !== (await kept.text())) await caches.delete('app')
}
