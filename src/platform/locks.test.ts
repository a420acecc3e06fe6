import { beforeEach, expect, test, vi } from 'vitest'

beforeEach(() => vi.resetModules())

test('whoever finds something taken gives up in time, also where signals know no time', async () => {
  const request = (_: string, { signal }: { signal: AbortSignal }) =>
    new Promise((_, reject) => signal.addEventListener('abort', () => reject(new Error('Taken'))))
  vi.stubGlobal('navigator', { locks: { request } })
  Object.defineProperty(AbortSignal, 'timeout', { value: undefined })
  const { acquireLock: hold } = await import('./locks')
  expect(await hold('run:1', 20)).toBeUndefined()
})

test('another tab has to wait until all is done', async () => {
  let isTaken = true
  const request = (_: string, _options: object, held: () => Promise<void>) => held().then(() => (isTaken = false))
  vi.stubGlobal('navigator', { locks: { request } })
  const { withLock: alone } = await import('./locks')
  await alone('run:1', async () => {
    await new Promise(resolve => setTimeout(resolve))
    expect(isTaken).toBe(true)
  })
})
