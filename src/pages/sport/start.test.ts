import { expect, it, vi } from 'vitest'
import { startWorkout } from './start'

vi.mock('@/platform/dialogs', () => ({ ask: async () => true }))
vi.mock('@/platform/location', async importOriginal => ({
  ...(await importOriginal<object>()),
  locationPermission: async () => 'prompt',
  getLocation: () => new Promise(() => {}),
}))

it("starts a workout even if the user doesn't answer the request for location access", async () => {
  vi.useFakeTimers()
  const open = vi.fn()
  void startWorkout('跑步', '1', { open } as never)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(open).toHaveBeenCalledOnce()
})
