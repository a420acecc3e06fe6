import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { oneAtATime } from './guards'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const after = <Value>(ms: number, value?: Value) => new Promise<Value>(resolve => setTimeout(resolve, ms, value))

describe('a button guarded against double taps', () => {
  it.each([
    ['until the reply arrives', 0, 300, [0, 100, 299, 301], 2],
    ['for a given time, even if the reply arrives earlier', 5000, 300, [0, 400, 4999, 5001], 2],
    ['until the reply arrives, even if the given time is over', 1000, 3000, [0, 1001, 2999, 3001], 2],
    ['for ever if the given time is infinite', Infinity, 10, [0, 60_000], 1],
  ])('ignores further taps %s', async (_, ms, reply, taps, sent) => {
    const run = vi.fn(() => after(reply))
    const guarded = oneAtATime(run, ms)
    for (const [at, tap] of taps.entries()) {
      await vi.advanceTimersByTimeAsync(tap - (taps[at - 1] ?? 0))
      void guarded()
    }
    expect(run).toHaveBeenCalledTimes(sent)
  })

  it('lets the user tap again even if the phone’s clock was set back during the action', async () => {
    const guarded = oneAtATime(() => void vi.setSystemTime(Date.now() - 3600_000))
    await guarded()
    expect(guarded.busy).toBe(false)
  })

  it('lets the user tap again after an action has failed, and passes the error on to the caller', async () => {
    const guarded = oneAtATime(async (failure?: Error) => (failure ? Promise.reject(failure) : 'sent'))
    await expect(guarded(new Error('no'))).rejects.toThrow('no')
    expect([guarded.busy, await guarded()]).toEqual([false, 'sent'])
  })
})
