import address from './keeper-worker.ts?worker&url'
import { startFile } from './installer'

/**
 * Keeps the app on the phone, so that it also starts without a network: a phone that needs its memory
 * drops pages, in the middle of a run too. An app of which something is missing takes the place of no other.
 */
export async function keepApp(isWhole: boolean) {
  const { serviceWorker } = navigator as Partial<Navigator>
  // Browsers know it only under https and on this machine.
  if (!import.meta.env.PROD || !serviceWorker) return
  await serviceWorker.register(address)
  // It may have come just now, to a page that was fetched without it.
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  if (!start?.workerStart) {
    if (!serviceWorker.controller)
      await new Promise(done => serviceWorker.addEventListener('controllerchange', done, { once: true }))
    await keepWhatCame()
  }
  // The start page last, when the keeper has all that it needs.
  if (isWhole || !(await caches.match('/'))) await fetch('/', { headers: { 'running-app': startFile() } })
}

/** What was asked for before the keeper was there passes through its hands now, or as soon as it has come. */
async function keepWhatCame() {
  const kept = new Set<string>()
  async function keep(files: string[]) {
    for (const file of files) {
      if (kept.has(file) || !/\/(assets|static)\//.test(file)) continue
      kept.add(file)
      // The browser still has it. What nobody reads to its end is not kept.
      await (await fetch(file, { cache: 'force-cache' })).blob()
    }
  }
  // The browser tells of them bit by bit.
  const told = new Promise<void>(go => setTimeout(go, 500))
  let keeping = told
  new PerformanceObserver(came => {
    const files = came.getEntries().map(({ name }) => name)
    keeping = keeping.then(() => keep(files)).catch(() => {})
  }).observe({ type: 'resource', buffered: true })
  await told
  await keeping
}
