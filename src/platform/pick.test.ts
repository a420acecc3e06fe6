import { afterEach, expect, test, vi } from 'vitest'
import { pickFiles } from './pick'

afterEach(() => vi.useRealTimers())

test('in older browsers, detects by the next tap that the user has closed the photo picker', async () => {
  vi.useFakeTimers()
  Reflect.deleteProperty(HTMLElement.prototype, 'popover')
  const answered = vi.fn()
  void pickFiles().then(answered)
  await vi.advanceTimersByTimeAsync(300)
  dispatchEvent(new Event('pointerdown'))
  await vi.advanceTimersByTimeAsync(3000)
  expect(answered).not.toHaveBeenCalled()
  dispatchEvent(new Event('pointerdown'))
  await vi.advanceTimersByTimeAsync(0)
  expect(answered).toHaveBeenCalledWith([])
})
