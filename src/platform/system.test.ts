import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { useScreenOn } from './system'

test('the screen stays on until the last page that needs it has closed', async () => {
  const held = new Set<object>()
  const request = async () => {
    const lock = { release: async () => held.delete(lock) }
    held.add(lock)
    return lock
  }
  vi.stubGlobal('navigator', { wakeLock: { request } })
  const openPage = () => {
    const page = effectScope()
    page.run(() => useScreenOn())
    return page
  }
  const [bench, task] = [openPage(), openPage()]
  task.stop()
  await vi.waitFor(() => expect(held.size).toBe(1))
  bench.stop()
  await vi.waitFor(() => expect(held.size).toBe(0))
})
