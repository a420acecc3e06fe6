import { reactive } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useToggle } from './toggle'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const after = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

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

it.each([
  ['while the server is told', 50],
  ['after that', 200],
])('is not taken back by an older answer that comes in %s', async (_, at) => {
  const { post, calls, tap } = make(() => after(100))
  void tap()
  await vi.advanceTimersByTimeAsync(at)
  Object.assign(post, { liked: false, likes: 7 })
  await vi.advanceTimersByTimeAsync(500)
  expect([calls, post]).toEqual([[true], { liked: true, likes: 8 }])
  void tap()
  await vi.advanceTimersByTimeAsync(500)
  expect([calls, post]).toEqual([[true, false], { liked: false, likes: 7 }])
})
