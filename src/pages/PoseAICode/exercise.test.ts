import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { routes } from '@/core/routes'
import { GOAL_COUNT_KEY } from '@/core/storage-keys'
import { back, open, PageStack, relaunch, setPageSource, setRoutes, topPage } from '@/platform/pages'
import { writeStorage } from '@/platform/storage'
import exercise from './exercise.vue'

vi.mock('./parts/PoseCamera.vue', () => ({ default: { methods: { close() {} }, render: () => null } }))
const { silence } = vi.hoisted(() => ({ silence: vi.fn() }))
vi.mock('@/platform/sound', () => ({ createPlayer: () => ({ play() {}, destroy: silence }) }))
vi.mock('@/platform/sound-pool', () => ({ soundPool: { load() {}, startMusic() {}, stopMusic() {} } }))

setRoutes(routes)
setPageSource({ load: async path => (path.endsWith('/exercise') ? exercise : { render: () => null }) })
createApp(PageStack).mount(document.createElement('div'))
writeStorage(GOAL_COUNT_KEY, 20)

test('the voice falls silent when the user leaves, but a finished exercise still says its last words', async () => {
  relaunch('/pages/index/index')
  const start = () => open('/pages/PoseAICode/shoulderKnee3-0', { type: 0, model: 2 })!
  start()
  await vi.waitFor(() => expect(topPage()?.kept.draft).toBeDefined())
  back()
  await vi.waitFor(() => expect(silence).toHaveBeenCalledOnce())

  start().kept.draft = { clock: 40, num: 0 }
  await vi.waitFor(() => expect(topPage()?.route.path).toBe('pages/sport/finish'))
  await new Promise(resolve => setTimeout(resolve, 500))
  expect(silence).toHaveBeenCalledOnce()
})

test('an exercise of a fitness test no longer keeps the screen on once it is done, though its page stays open', async () => {
  const held = new Set<object>()
  const request = async () => {
    const lock = { release: async () => held.delete(lock) }
    held.add(lock)
    return lock
  }
  vi.stubGlobal('navigator', { userAgent: 'Android', wakeLock: { request } })

  const page = relaunch('/pages/PoseAICode/shoulderKnee3-0', { type: 3, model: 2 })!
  // All repetitions are done.
  page.kept.draft = { clock: 40, num: 0 }
  await vi.waitFor(() => expect(held.size).toBe(1))
  await vi.waitFor(() => expect(topPage()?.route.path).toBe('pages/AiEvaluation/AiTest'))
  await vi.waitFor(() => expect(held.size).toBe(0))
})
