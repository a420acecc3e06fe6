import { reactive } from 'vue'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { once, useToggle } from './guards'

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
    const guarded = once(run, ms)
    for (const [at, tap] of taps.entries()) {
      await vi.advanceTimersByTimeAsync(tap - (taps[at - 1] ?? 0))
      void guarded()
    }
    expect(run).toHaveBeenCalledTimes(sent)
  })

  it('is free again after a failure, which the caller hears of', async () => {
    const guarded = once(async (failure?: Error) => (failure ? Promise.reject(failure) : 'sent'))
    await expect(guarded(new Error('no'))).rejects.toThrow('no')
    expect([guarded.busy, await guarded()]).toEqual([false, 'sent'])
  })
})

describe('a like', () => {
  const make = (send: (on: boolean) => Promise<unknown>) => {
    const post = reactive({ liked: false, likes: 7 })
    const calls: boolean[] = []
    const tap = useToggle<typeof post>({
      isOn: ({ liked }) => liked,
      show: (post, on) => Object.assign(post, { liked: on, likes: post.likes + (on ? 1 : -1) }),
      send: (_, on) => (calls.push(on), send(on)),
    })
    return { post, calls, tap: () => tap(post) }
  }

  it('shows at once, and is put right with its count when the server refuses', async () => {
    const { post, tap } = make(() => after(100).then(() => Promise.reject(new Error('不能点赞'))))
    const done = expect(tap()).rejects.toThrow('不能点赞')
    expect(post).toEqual({ liked: true, likes: 8 })
    await vi.advanceTimersByTimeAsync(100)
    await done
    expect(post).toEqual({ liked: false, likes: 7 })
  })

  it.each([
    ['twice', 2, [true, false], false],
    ['three times', 3, [true], true],
  ])('tapped %s while the server answers ends as last seen', async (_, taps, sent, liked) => {
    const { post, calls, tap } = make(() => after(100))
    for (let n = 0; n < taps; n++) void tap()
    await vi.advanceTimersByTimeAsync(500)
    expect([calls, post]).toEqual([sent, { liked, likes: liked ? 8 : 7 }])
  })

  it('is not taken back by an older answer that comes in while the server is told', async () => {
    const { post, calls, tap } = make(() => after(100))
    void tap()
    Object.assign(post, { liked: false, likes: 7 })
    await vi.advanceTimersByTimeAsync(500)
    expect([calls, post]).toEqual([[true], { liked: true, likes: 8 }])
  })
})
