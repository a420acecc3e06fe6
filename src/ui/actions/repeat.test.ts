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

const failure = new HttpFailure('request:fail')
const failLate = () => new Promise((_, refuse) => setTimeout(refuse, 2000, failure))

/** Mounts a page on which each request fails after two seconds. `asked` holds the times of the requests, in seconds. */
function mount(rhythm: Parameters<typeof useRepeat>[1], fail: () => unknown = failLate) {
  const asked: number[] = []
  let repeat: ReturnType<typeof useRepeat>
  const ask = () => {
    asked.push(Date.now() / 1000)
    return fail()
  }
  const app = createApp({ setup: () => ((repeat = useRepeat(ask, rhythm)), () => h('p')) })
  app.mount(document.createElement('div'))
  return { asked, now: () => repeat.now(), close: () => app.unmount() }
}
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

it.each([
  ['every 5 seconds', { every: 5 }, [0, 5, 20, 25]],
  ['every 1.5 seconds, unless the last reply is still missing', { every: 1.5 }, [0, 3, 6, 20, 23, 26]],
  ['5 seconds after each reply', { pause: 5 }, [0, 7, 20, 27]],
  ['every 8 seconds, also while another page covers it', { every: 8, covered: true }, [0, 8, 16, 20, 28]],
  ['every 6 seconds, but not at the start', { every: 6, later: true }, [6, 26]],
])('until the page closes, sends a request %s', async (_, rhythm, times) => {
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

it('if a refresh is wanted during a request, sends the next one as soon as that has ended', async () => {
  const { asked, now } = mount({ every: 10 })
  await pass(1)
  void now()
  void now()
  await pass(14)
  expect(asked).toEqual([0, 2, 12])
})

it('goes on after a run that fails at once', async () => {
  const { asked } = mount({ every: 5 }, () => {
    throw failure
  })
  await pass(11)
  expect(asked).toEqual([0, 5, 10])
})
