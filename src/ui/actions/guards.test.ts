import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { oneAtATime } from './guards'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const after = <Value>(ms: number, value?: Value) => new Promise<Value>(resolve => setTimeout(resolve, ms, value))

describe('one tap at a time', () => {
  it.each([
    ['until the reply', 0, 300, [0, 100, 299, 301], 2],
    ['for a while, though the reply came', 5000, 300, [0, 400, 4999, 5001], 2],
    ['until the reply, though the while is over', 1000, 3000, [0, 1001, 2999, 3001], 2],
    ['for good', Infinity, 10, [0, 60_000], 1],
  ])('%s', async (_, ms, reply, taps, sent) => {
    const run = vi.fn(() => after(reply))
    const guarded = oneAtATime(run, ms)
    for (const [at, tap] of taps.entries()) {
      await vi.advanceTimersByTimeAsync(tap - (taps[at - 1] ?? 0))
      void guarded()
    }
    expect(run).toHaveBeenCalledTimes(sent)
  })

  it('is free again after a failure, which the caller hears of', async () => {
    const guarded = oneAtATime(async (failure?: Error) => (failure ? Promise.reject(failure) : 'sent'))
    await expect(guarded(new Error('no'))).rejects.toThrow('no')
    expect([guarded.busy, await guarded()]).toEqual([false, 'sent'])
  })
})
