import { effectScope, shallowReactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { formatDate, timeToTimestamp } from '@/core/values/dates'
import type { Content } from './content'
import { useReloadAt } from './server-clock'

it('reloads a page at the next of the given times, even if the phone’s clock is wrong', async () => {
  vi.useFakeTimers({ now: timeToTimestamp('2026-12-24 09:09:00') })
  const headers = new Headers({ date: 'Thu, 24 Dec 2026 00:59:00 GMT' })
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('', { headers })))
  const seen: string[] = []
  const content = shallowReactive<Content<string[]>>({
    slow: false,
    data: ['2026-12-24 08:59:30'],
    load: async () => void seen.push(formatDate(Date.now(), 'hh:mm')),
  })
  const scope = effectScope()
  scope.run(() => useReloadAt(content, times => times.map(timeToTimestamp)))
  content.data = ['2026-12-24 08:00:00', '2026-12-24 12:00:00', '2026-12-24 09:00:00', '']
  await vi.advanceTimersByTimeAsync(20 * 60_000)
  expect(seen).toEqual(['09:10'])
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})
