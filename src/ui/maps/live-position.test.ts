import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { setPositionSource } from '@/platform/location'
import { useLivePosition, type LivePosition } from './live-position'

vi.mock('@/platform/pages', async original => ({ ...(await original<object>()), onShow: () => {}, onHide: () => {} }))

it('locates the phone anew for a call for help, as its last position may be a minute old', async () => {
  const [before, now] = [31.2, 31.3].map(latitude => ({ latitude, longitude: 122.9, accuracy: 5 }))
  setPositionSource({
    watch({ maximumAge }, found) {
      setTimeout(found, 0, { coords: maximumAge ? before : now, timestamp: Date.now() - 50_000 })
      return () => {}
    },
    permission: async () => 'granted',
  })
  let own: LivePosition | undefined
  createApp({ setup: () => ((own = useLivePosition()), () => null) }).mount(document.createElement('div'))
  expect((await own!.now())?.latitude).toBe(31.2)
  expect((await own!.fresh())?.latitude).toBe(31.3)
})
