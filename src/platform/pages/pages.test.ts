import { createApp, h, ref, type App } from 'vue'
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'

import type { Page } from './index'

type Pages = typeof import('./index')
let pages: Pages
let app: App
let said: string[]
/** By path: what the setup of a test page does, besides reporting its events. */
let doings: Record<string, (() => void) | undefined>

const routes = [
  { path: 'pages/home', tab: true as const, style: {} },
  { path: 'pages/my', tab: true as const, style: {} },
  { path: 'pages/run/start', style: { subWindows: [{ id: 'map', path: 'pages/run/sub/map', style: {} }] } },
  { path: 'pages/run/over', style: {} },
  { path: 'pages/shop', style: {} },
  { path: 'pages/notice', style: { background: 'transparent' } },
  { path: 'pages/key', secret: true as const, style: {} },
]

const telling = (path: string) => ({
  setup() {
    const name = path.split('/').at(-1)
    pages.onLoad(() => said.push(`${name} load`))
    pages.onShow(() => said.push(`${name} show`))
    pages.onHide(() => said.push(`${name} hide`))
    pages.onUnload(() => said.push(`${name} unload`))
    doings[path]?.()
    return () => h('p', name)
  },
})

const listened = vi.spyOn(window, 'addEventListener')
const timed = vi.spyOn(globalThis, 'setTimeout')
/** A timer that waits for the browser to go back would run after the tests, and fail without pages. */
afterAll(() => timed.mock.results.forEach(({ value }) => clearTimeout(value as number)))

/** Starts the app, or starts it again as a reload does. */
async function start() {
  app?.unmount()
  for (const [name, listener] of listened.mock.calls) removeEventListener(name, listener)
  vi.resetModules()
  pages = await import('./index')
  pages.setRoutes(routes)
  pages.setPageSource({ load: async path => telling(path) })
  if (!pages.reopenPagesAfterReload()) pages.relaunch('/pages/home')
  pages.syncHistoryWithPages()
  app = createApp(pages.PageStack)
  app.mount(document.createElement('div'))
  await settled()
}

/** Waits until pages are loaded, and the browser's history has moved. */
const settled = () => new Promise(resolve => setTimeout(resolve, 20))
const heard = async () => {
  await settled()
  return said.splice(0).join(', ')
}
const tap = () => dispatchEvent(new Event('pointerup'))
const stack = () => pages.pageStack.value.map(page => page.route.path.replace('pages/', ''))

beforeEach(async () => {
  said = []
  doings = {}
  sessionStorage.clear()
  await start()
  said = []
})
afterEach(() => app.unmount())

test('calls the load, show, hide and unload hooks of pages in the right order', async () => {
  const steps: [() => void, string][] = [
    [() => pages.open('/pages/run/over'), 'home hide, over load, over show'],
    [() => pages.replace('/pages/shop'), 'over unload, shop load, shop show'],
    // A page that is covered at once is only loaded when the user returns to it.
    [() => (pages.open('/pages/run/over'), pages.open('/pages/shop')), 'shop hide, shop load, shop show'],
    [() => pages.back(2), 'shop unload, shop show'],
    [() => pages.back(9), 'shop unload, home show'],
    [() => pages.switchTab('/pages/my'), 'home hide, my load, my show'],
    [() => pages.open('/pages/shop'), 'my hide, shop load, shop show'],
    [() => pages.switchTab('/pages/home'), 'shop unload, home show'],
    [() => pages.relaunch('/pages/home'), 'my unload, home unload, home load, home show'],
    [() => pages.back(), ''],
  ]
  for (const [step, life] of steps) {
    step()
    expect(await heard()).toBe(life)
  }
})

test('opens a page by a relative path, and passes values to it unchanged', async () => {
  const record = { title: '100% & #1 “跑”', track: [[121.5, 31.2]] }
  pages.open('/pages/run/start')
  const page = pages.open('over?id=7&name=%E8%B7%91', { record, none: undefined, zero: 0 }, { token: 'abc' })!
  expect(page.route.path).toBe('pages/run/over')
  expect(page.window.query).toEqual({ id: '7', name: '跑', record: JSON.stringify(record), zero: '0' })
  expect(page.handed).toEqual({ token: 'abc' })
  expect(pages.open('../shop')?.route.path).toBe('pages/shop')
  const text = JSON.stringify(record)
  for (const sent of [text, encodeURIComponent(text)]) expect(pages.readRecord(sent)).toEqual(record)
  await settled()
  pages.back()
  await settled()
  expect(decodeURIComponent(location.hash)).toContain('over?id=7')
  expect(location.hash).not.toContain('abc')
})

test('goes back to an order page that is already open only if it shows the wanted order', async () => {
  pages.open('/pages/shop', { order: 7 })
  pages.open('/pages/run/over')
  pages.backTo('/pages/shop', { order: 7, tab: 1 })
  expect(stack()).toEqual(['home', 'shop'])
  pages.open('/pages/run/over')
  pages.backTo('/pages/shop', { order: 8 })
  expect([...stack(), pages.topPage()!.query]).toEqual(['home', 'shop', 'shop', { order: '8' }])
})

test.each(['/pages/none', '/pages/my', 'none'])('doesn’t open %s, as it is a tab page or doesn’t exist', target => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(pages.open(target)).toBeUndefined()
  expect(stack()).toEqual(['home'])
})

test('after a reload, also loads the page below a transparent page', async () => {
  pages.open('/pages/shop')
  pages.open('/pages/notice')
  await heard()
  await start()
  expect(await heard()).toBe('shop load, notice load, notice show')
  pages.back()
  expect(await heard()).toBe('notice unload, shop show')
})

test('after a reload, a page can still return a result to the page below it', async () => {
  doings['pages/run/start'] = () =>
    pages.offerToPageAbove({ take: (address: string) => void said.push(`start takes ${address}`) })
  doings['pages/run/over'] = () => pages.useOpenerEvents().on('venue', venue => said.push(`over hears ${venue}`))
  pages.open('/pages/run/start')
  pages.open('/pages/run/over', {}, { code: '1234' })!.opener.tell('venue', 5)
  await heard()
  await start()
  expect(stack()).toEqual(['home', 'run/start', 'run/over'])
  expect(pages.topPage()!.handed).toEqual({ code: '1234' })
  expect(await heard()).toBe('over hears 5, over load, over show')
  pages.callPageBelow('take', '鹭洲区')
  pages.callPageBelow('unknown')
  pages.back()
  expect(await heard()).toBe('over unload, map load, map show, start load, start takes 鹭洲区, start show')
})

test('stores nothing of a page with confidential data', async () => {
  doings['pages/key'] = () => (pages.useDraft({ typed: '' }).typed = '6222 0000')
  pages.open('/pages/shop')
  pages.open('/pages/key', {}, { session_key: 'abc' })
  await heard()
  pages.savePages()
  expect(JSON.stringify({ ...sessionStorage })).not.toMatch(/abc|6222/)
  await start()
  expect(stack()).toEqual(['home', 'shop'])
})

test('starts even if an older version has stored the open pages in another format', async () => {
  sessionStorage.setItem('page-stack', '[{"path":"pages/home"}]')
  await start()
  expect(stack()).toEqual(['home'])
})

test('the back key closes sheets and pop-ups before it closes the page', async () => {
  let stays = true
  const popup = ref(false)
  doings['pages/shop'] = () => {
    pages.onBackPress(() => stays)
    pages.closeOnBack(popup)
  }
  pages.open('/pages/shop')
  await heard()
  pages.takeBackKey(() => said.push('sheet closes'))
  const giveBack = pages.takeBackKey(() => said.push('never'))
  giveBack()
  pages.pressBack()
  expect(said).toEqual(['sheet closes'])
  pages.open('/pages/run/over')
  popup.value = true
  await settled()
  pages.pressBack()
  expect([popup.value, ...stack()]).toEqual([true, 'home', 'shop'])
  pages.pressBack()
  expect(popup.value).toBe(false)
  pages.pressBack()
  expect(stack()).toEqual(['home', 'shop'])
  stays = false
  pages.pressBack()
  expect(stack()).toEqual(['home'])
})

test('sends the events of a page only to its own pop-up windows', async () => {
  doings['pages/run/sub/map'] = () => {
    pages.usePageEvents().on('signin', value => said.push(`map hears ${value}`))
  }
  let tell = (_value: string) => {}
  doings['pages/run/start'] = () => {
    const { emit } = pages.usePageEvents()
    const map = pages.useSubWindow('map')
    tell = value => {
      emit('signin', value)
      map.hide()
    }
  }
  pages.open('/pages/run/start', { run: 1 })
  await settled()
  const tellFirst = tell
  pages.open('/pages/run/start', { run: 2 })
  await heard()
  tellFirst('the first')
  expect(await heard()).toBe('map hears the first, map hide')
  pages.back()
  expect(await heard()).toBe('start unload, map unload, start show')
})

test('if a request ends after the user has left its page, reloads the data of the page now visible', async () => {
  doings['pages/home'] = () => pages.onReturn(() => said.push('home renewed'))
  pages.relaunch('/pages/home')
  await settled()
  const end = (page: Page) => pages.hasUserLeft(page) && pages.refreshTopPage()
  const left = pages.open('/pages/shop')!
  await heard()
  end(left)
  expect(await heard()).toBe('')
  pages.back()
  expect(await heard()).toBe('shop unload, home show, home renewed')
  end(left)
  expect(await heard()).toBe('home renewed')

  const ended = pages.open('/pages/shop')!
  await settled()
  ended.back()
  await heard()
  end(ended)
  expect(await heard()).toBe('')
})

test('closes a page even if its unload hook throws an error', async () => {
  doings['pages/shop'] = () =>
    pages.onUnload(() => {
      throw new Error('left on purpose')
    })
  const told = new Promise(resolve => process.once('unhandledRejection', resolve))
  pages.open('/pages/shop')
  await settled()
  pages.back()
  expect(stack()).toEqual(['home'])
  expect(await told).toMatchObject({ message: 'left on purpose' })
})

test('the browser’s history matches the open pages, however quickly they open and close', async () => {
  const inStep = async (...paths: string[]) => {
    await settled()
    expect(stack()).toEqual(paths)
    expect(location.hash).toBe(`#/pages/${paths.at(-1)}`)
    expect(history.state).toEqual({ depth: paths.length - 1 })
  }
  tap()
  pages.open('/pages/run/start')
  pages.open('/pages/run/over')
  pages.open('/pages/shop')
  await inStep('home', 'run/start', 'run/over', 'shop')
  pages.back()
  pages.back()
  await inStep('home', 'run/start')
  pages.back()
  pages.open('/pages/shop')
  await inStep('home', 'shop')
  pages.back()
  await Promise.resolve()
  pages.open('/pages/run/over')
  await inStep('home', 'run/over')
  history.back()
  await inStep('home')
})

test('after a press of the back key, adds to the browser’s history only once the user has tapped', async () => {
  tap()
  pages.open('/pages/run/over')
  await settled()
  history.back()
  await settled()
  pages.open('/pages/shop')
  await settled()
  expect(history.state).toEqual({ depth: 0 })
  // Some screen readers tap like this.
  dispatchEvent(new Event('click'))
  expect(history.state).toEqual({ depth: 1 })
})
