/** Browsers only have locks under https and on localhost. */
const { locks } = navigator as Partial<Navigator>

/**
 * Whether the browser refuses locks because it may not store anything. Its tabs then share no data, so no lock is
 * needed.
 */
const isRefused = (error: unknown) => error instanceof DOMException && error.name === 'SecurityError'

/** Runs a function while no other one with the same lock is running, in any tab of the browser. */
export async function withLock<Result>(what: string, run: () => Promise<Result>): Promise<Result> {
  const release = await acquireLock(what)
  try {
    return await run()
  } finally {
    release?.()
  }
}

/** Whether this or another tab of the browser has the lock. */
export const isLocked = (what: string) =>
  Promise.resolve(locks?.query()).then(
    state => !!state?.held?.some(({ name }) => name === what),
    () => false,
  )

/** A signal that aborts after some ms. Older phones don't have `AbortSignal.timeout`. */
function abortAfter(ms: number) {
  const controller = new AbortController()
  setTimeout(() => controller.abort(), ms)
  return controller.signal
}

/**
 * Takes a lock that only one caller can have at a time, in all tabs of the browser. Returns the function that releases
 * it, or undefined if it is still taken after `timeoutMs`. Without `timeoutMs`, it waits as long as necessary.
 */
export function acquireLock(what: string, timeoutMs?: number) {
  if (!locks) return Promise.resolve(() => {})
  return new Promise<(() => void) | undefined>(resolve => {
    const held = () => new Promise<void>(release => resolve(release))
    locks
      .request(what, timeoutMs === undefined ? {} : { signal: abortAfter(timeoutMs) }, held)
      .catch((error: unknown) => resolve(isRefused(error) ? () => {} : undefined))
  })
}
