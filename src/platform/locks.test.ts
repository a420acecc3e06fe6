import { beforeEach, expect, test, vi } from 'vitest'

beforeEach(() => vi.resetModules())

test('stops waiting for a taken lock after the given time, even without AbortSignal.timeout', async () => {
  const request = (_: string, { signal }: { signal: AbortSignal }) =>
    new Promise((_, reject) => signal.addEventListener('abort', () => reject(new Error('Taken'))))
  vi.stubGlobal('navigator', { locks: { request } })
  Object.defineProperty(AbortSignal, 'timeout', { value: undefined })
  const { acquireLock } = await import('./locks')
  expect(await acquireLock('run:1', 20)).toBeUndefined()
})

test('holds a lock until the function that needs it has finished', async () => {
  let isTaken = true
  const request = (_: string, _options: object, held: () => Promise<void>) => held().then(() => (isTaken = false))
  vi.stubGlobal('navigator', { locks: { request } })
  const { withLock } = await import('./locks')
  await withLock('run:1', async () => {
    await new Promise(resolve => setTimeout(resolve))
    expect(isTaken).toBe(true)
  })
})
