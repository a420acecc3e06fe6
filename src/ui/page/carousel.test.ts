import { expect, it, vi } from 'vitest'
import { createApp, type Component } from 'vue'
import Carousel from './Carousel.vue'

vi.mock(import('@/platform/pages'), async original => ({
  ...(await original()),
  useWindow: () => ({ visible: true }) as never,
}))

it('shows the next item only once the finger has left the present one', async () => {
  vi.useFakeTimers()
  const box = document.createElement('div')
  createApp(Carousel as Component, { items: [1, 2], every: 2000 }).mount(box)
  const track = box.querySelector('ul')!
  const turn = vi.spyOn(track, 'scrollTo')
  track.dispatchEvent(new Event('touchstart'))
  await vi.advanceTimersByTimeAsync(5000)
  expect(turn).not.toHaveBeenCalled()
  track.dispatchEvent(new Event('touchend'))
  await vi.advanceTimersByTimeAsync(2000)
  expect(turn).toHaveBeenCalledOnce()
})
