import address from './keeper-worker.ts?worker&url'
import { startFile } from './installer'

/**
 * Stores the app on the phone, so that it also starts offline. This matters even during a run, as a phone that needs
 * memory closes pages. An incomplete app never replaces a stored one.
 */
export async function keepApp(isWhole: boolean) {
  const { serviceWorker } = navigator as Partial<Navigator>
  // Browsers only have service workers under https and on localhost.
  if (!import.meta.env.PROD || !serviceWorker) return
  await serviceWorker.register(address)
  // If the service worker has only been installed now, this page was loaded without it.
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  if (!start?.workerStart) {
    if (!serviceWorker.controller)
      await new Promise(done => serviceWorker.addEventListener('controllerchange', done, { once: true }))
    await storeLoadedFiles()
  }
  // The start page comes last: the service worker only stores it once all files that the start page needs are stored.
  if (isWhole || !(await caches.match('/'))) await fetch('/', { headers: { 'running-app': startFile() } })
}

/**
 * Loads the files of this page once more, through the service worker, which then stores them. Includes files that are
 * still being loaded.
 */
async function storeLoadedFiles() {
  const kept = new Set<string>()
  async function keep(files: string[]) {
    for (const file of files) {
      if (kept.has(file) || !/\/(assets|static)\//.test(file)) continue
      kept.add(file)
      // The file comes from the browser's cache. It is only stored if it is read to its end.
      await (await fetch(file, { cache: 'force-cache' })).blob()
    }
  }
  // The browser reports the loaded files little by little, so this waits half a second for them.
  const told = new Promise<void>(go => setTimeout(go, 500))
  let keeping = told
  new PerformanceObserver(came => {
    // Files that a service worker has loaded are stored already.
    const requests = came.getEntries() as PerformanceResourceTiming[]
    const files = requests.filter(({ workerStart }) => !workerStart).map(({ name }) => name)
    keeping = keeping.then(() => keep(files)).catch(() => {})
  }).observe({ type: 'resource', buffered: true })
  await told
  await keeping
}
