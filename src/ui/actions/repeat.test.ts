import { createApp, h } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { createWindow, type Hook, type PageWindow } from '@/platform/pages/window'
import { useRepeat } from './repeat'

let page: PageWindow
vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  useWindow: () => page,
  onShow: (run: Hook<'show'>) => page.on('show', run),
  onHide: (run: Hook<'hide'>) => page.on('hide', run),
}))

beforeEach(() => {
  vi.useFakeTimers({ now: 0 })
  page = createWindow({})
  page.visible = true
})
afterEach(() => void vi.useRealTimers())

/** Mounts a page on which each request fails after two seconds. `asked` holds the times of the requests, in seconds. */
function mount(rhythm: Parameters<typeof useRepeat>[1]) {
  const asked: number[] = []
  let repeat: ReturnType<typeof useRepeat>
  const ask = () => {
    asked.push(Date.now() / 1000)
    return new Promise((_, refuse) => setTimeout(refuse, 2000, new HttpFailure('request:fail')))
  }
  const app = createApp({ setup: () => ((repeat = useRepeat(ask, rhythm)), () => h('p')) })
  app.mount(document.createElement('div'))
  return { asked, now: () => repeat.now(), close: () => app.unmount() }
}
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

it.each([
  ['in a beat', { every: 5 }, [0, 5, 20, 25]],
  ['in a beat that is quicker than the replies', { every: 1.5 }, [0, 3, 6, 20, 23, 26]],
  ['with a pause after each reply', { pause: 5 }, [0, 7, 20, 27]],
  ['under another page too, and at once when it shows again', { every: 8, covered: true }, [0, 8, 16, 20, 28]],
  ['later', { every: 6, later: true }, [6, 26]],
])('asks %s, until the page closes', async (_, rhythm, times) => {
  const { asked, close } = mount(rhythm)
  page.ready()
  await pass(8.5)
  page.hide()
  await pass(11.5)
  page.show()
  await pass(8.5)
  close()
  await pass(60)
  expect(asked).toEqual(times)
})

it('asks anew when told to, after what is on its way, and counts from there', async () => {
  const { asked, now } = mount({ every: 10 })
  await pass(1)
  void now()
  void now()
  await pass(14)
  expect(asked).toEqual([0, 2, 12])
})
