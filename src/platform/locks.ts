/** Browsers have them only under https and on this machine. */
const { locks } = navigator as Partial<Navigator>

/** A browser that may keep nothing refuses them, too. Its tabs share nothing that two could want. */
const isRefused = (error: unknown) => error instanceof DOMException && error.name === 'SecurityError'

/** Runs it in one tab of the browser at a time. */
export async function withLock<Result>(what: string, run: () => Promise<Result>): Promise<Result> {
  const release = await acquireLock(what)
  try {
    return await run()
  } finally {
    release?.()
  }
}

/** Whether anybody has it, in any tab of the browser. */
export const isLocked = (what: string) =>
  Promise.resolve(locks?.query()).then(
    state => !!state?.held?.some(({ name }) => name === what),
    () => false,
  )

/** Older phones have no signal that does this by itself. */
function after(ms: number) {
  const controller = new AbortController()
  setTimeout(() => controller.abort(), ms)
  return controller.signal
}

/**
 * Has something alone, also in other tabs of the browser, until it lets go by what this answers: nothing when somebody
 * else has it for so many ms.
 */
export function acquireLock(what: string, patience?: number) {
  if (!locks) return Promise.resolve(() => {})
  return new Promise<(() => void) | undefined>(resolve => {
    const held = () => new Promise<void>(release => resolve(release))
    locks
      .request(what, patience === undefined ? {} : { signal: after(patience) }, held)
      .catch((error: unknown) => resolve(isRefused(error) ? () => {} : undefined))
  })
}
