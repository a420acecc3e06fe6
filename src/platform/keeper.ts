import address from './keeper-worker.ts?worker&url'

/**
 * Keeps the app on the phone, so that it also starts without a network: a phone that needs its memory
 * drops pages, in the middle of a run too.
 */
export async function keepApp() {
  const { serviceWorker } = navigator as Partial<Navigator>
  // Browsers know it only under https and on this machine.
  if (!import.meta.env.PROD || !serviceWorker) return
  await serviceWorker.register(address)
  if (serviceWorker.controller) return

  // What came before the keeper did passes through its hands now; the start page last, when it has all that it needs.
  await new Promise(done => serviceWorker.addEventListener('controllerchange', done, { once: true }))
  const files = performance.getEntriesByType('resource').map(({ name }) => name)
  for (const file of [...files.filter(name => /\/(assets|static)\//.test(name)), '/']) await fetch(file)
}
