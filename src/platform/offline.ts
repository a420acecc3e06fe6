import address from './service-worker.ts?worker&url'
import { startScriptPath } from './installer'

/**
 * Stores the app on the phone, so that it also starts offline, for example after the phone has closed it during a run
 * to free memory. An incomplete app never replaces a stored one.
 */
export async function cacheApp(isWhole: boolean) {
  const { serviceWorker } = navigator as Partial<Navigator>
  // Browsers only have service workers under https and on localhost.
  if (!import.meta.env.PROD || !serviceWorker) return
  await serviceWorker.register(address)
  // If this page was loaded without the service worker, as before its installation, the page's files aren't stored yet.
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  if (!start?.workerStart) {
    if (!serviceWorker.controller)
      await new Promise(done => serviceWorker.addEventListener('controllerchange', done, { once: true }))
    await storeLoadedFiles()
  }
  // The start page comes last: the service worker only stores it once all files that the start page needs are stored.
  if (isWhole || !(await caches.match('/'))) await fetch('/', { headers: { 'running-app': startScriptPath() } })
}

/** Lets the service worker store the files that this page has loaded without it, and those that are still loading. */
async function storeLoadedFiles() {
  // The browser reports the loaded files little by little, so this waits half a second for them.
  const reported = new Promise<void>(resolve => setTimeout(resolve, 500))
  let storing = reported
  new PerformanceObserver(list => {
    // Files that were loaded through the service worker are stored already.
    const requests = list.getEntries() as PerformanceResourceTiming[]
    const files = requests.filter(({ workerStart }) => !workerStart).map(({ name }) => name)
    if (files.length) storing = storing.then(() => storeFiles(files))
  }).observe({ type: 'resource', buffered: true })
  await reported
  await storing
}

/** Sends the addresses of files to the service worker. Resolves when it has replied that they are stored. */
const storeFiles = (files: string[]) =>
  new Promise<void>(resolve => {
    const { controller } = navigator.serviceWorker
    if (!controller) return resolve()
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => resolve()
    controller.postMessage(files, [port2])
  })
