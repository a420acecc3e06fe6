import { reactive, shallowReactive } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useToggle } from './toggle'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const after = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

const make = (send: (on: boolean) => Promise<unknown>) => {
  const page = shallowReactive({ post: reactive({ liked: false, likes: 7 }) })
  const calls: boolean[] = []
  const tap = useToggle<typeof page.post>({
    now: () => page.post,
    isOn: ({ liked }) => liked,
    show: (post, on) => Object.assign(post, { liked: on, likes: post.likes + (on ? 1 : -1) }),
    send: (_, on) => (calls.push(on), send(on)),
  })
  return { page, post: page.post, calls, tap: () => tap(page.post) }
}

it('shows a like at once, but removes it if the servers refuse it', async () => {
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
])('if the user quickly taps the like button %s, the last tap counts', async (_, taps, sent, liked) => {
  const { post, calls, tap } = make(() => after(100))
  for (let n = 0; n < taps; n++) void tap()
  await vi.advanceTimersByTimeAsync(500)
  expect([calls, post]).toEqual([sent, { liked, likes: liked ? 8 : 7 }])
})

it.each([
  ['during the request', 50, false],
  ['after the request', 200, false],
  ['during the request and replaces the post', 50, true],
  ['after the request and replaces the post', 200, true],
])('a like is not undone by an outdated reply that arrives %s', async (_, at, isOther) => {
  const { page, calls, tap } = make(() => after(100))
  void tap()
  await vi.advanceTimersByTimeAsync(at)
  const older = { liked: false, likes: 7 }
  if (isOther) page.post = reactive(older)
  else Object.assign(page.post, older)
  await vi.advanceTimersByTimeAsync(500)
  expect([calls, page.post]).toEqual([[true], { liked: true, likes: 8 }])
  void tap()
  await vi.advanceTimersByTimeAsync(500)
  expect([calls, page.post]).toEqual([[true, false], { liked: false, likes: 7 }])
})
