import { expect, test, vi } from 'vitest'

test('whoever finds something taken gives up in time, also where signals know no time', async () => {
  const request = (_: string, { signal }: { signal: AbortSignal }) =>
    new Promise((_, reject) => signal.addEventListener('abort', () => reject(new Error('Taken'))))
  vi.stubGlobal('navigator', { locks: { request } })
  Object.defineProperty(AbortSignal, 'timeout', { value: undefined })
  const { hold } = await import('./locks')
  expect(await hold('run:1', 20)).toBeUndefined()
})
