import type { BrowserContext, Geolocation, Page, Request } from 'playwright-core'

/** Pages and sheets that come or go. Nobody reads, taps or types in them before they rest. */
const MOVING = ":is(.page, dialog, .van-popup):is([class*='-enter-active'], [class*='-leave-active'])"
/** Something else has just come under the finger, which takes no tap that may have been meant for what was there. */
const SETTLING = 'html[data-settling]'
/** What a busy machine needs to answer, in ms. What a road itself keeps back is not waited for any longer. */
const PATIENCE = 5000

const callsOf = (endpoint: string) => new RegExp(`/${endpoint}(\\?|$)`)

/**
 * What somebody does with the phone in hand. Words are found where they can be seen: not on covered pages.
 * Whatever a road does to this page waits until all rests, also past this hand and inside of a web page.
 */
export function phoneOf(page: Page, context: BrowserContext) {
  const rest = () => page.waitForFunction(moving => !document.querySelector(moving), `${MOVING}, ${SETTLING}`)
  void page.addLocatorHandler(page.locator(`body:has(${MOVING}), ${SETTLING} body`), rest, { noWaitAfter: true })

  const saying = (words: string) =>
    page
      .getByText(words)
      .or(page.getByLabel(words))
      .or(page.getByPlaceholder(words))
      .and(page.locator(':not([inert] *)'))
      .filter({ visible: true })
  const seen = (words: string) => saying(words).first()

  const asked = new Set<Request>()
  page.on('request', request => /fetch|xhr/.test(request.resourceType()) && asked.add(request))
  const hear = (request: Request) => void asked.delete(request)
  page.on('requestfinished', hear).on('requestfailed', hear)
  async function hearReplies() {
    const end = Date.now() + PATIENCE
    while (asked.size && Date.now() < end) {
      await new Promise(resolve => setTimeout(resolve, 20))
      // One reply may lead to the next question.
      if (!asked.size) await page.evaluate(() => {})
    }
  }
  /** Moves the clock of the phone: what would happen meanwhile happens at once. Replies come sooner than that. */
  async function wait(seconds: number) {
    await hearReplies()
    await page.clock.runFor(seconds * 1000)
  }

  return {
    wait,
    /** Nobody taps again on what still turns. */
    tap: (words: string) =>
      seen(words).and(page.locator(':not(button[aria-busy=true], button[aria-busy=true] *)')).tap(),
    /** Keeps a finger on it; its middle must not move away. */
    async hold(words: string, seconds = 4) {
      await seen(words).waitFor()
      await rest()
      const { x, y, width, height } = (await seen(words).boundingBox())!
      await page.mouse.move(x + width / 2, y + height / 2)
      await page.mouse.down()
      await wait(seconds)
      await page.mouse.up()
    },
    type: (field: string, text: string) => seen(field).fill(text),
    /** What came of the last thing that was done, also if it was said in passing; not what stood there before. */
    sees: (words: string) =>
      saying(words)
        .and(page.locator(':not([data-stood])'))
        .or(page.locator(`html[data-told*=${JSON.stringify(words)}]`))
        .first()
        .waitFor(),
    /** Waits until the words are gone. */
    misses: (words: string) => seen(words).waitFor({ state: 'hidden' }),
    /** Waits until the page lies on top. */
    isOn: (path: string) => page.locator(`[data-page="${path.replace(/^\//, '')}"]:not([inert])`).waitFor(),
    /** The back key or gesture, by somebody who has touched the screen: before that, no page counts. */
    async back() {
      await rest()
      await page.evaluate(async () => {
        for (const touch of ['pointerdown', 'pointerup']) dispatchEvent(new Event(touch))
        const step = new Promise(resolve => addEventListener('popstate', resolve, { once: true }))
        history.back()
        await step
      })
    },
    /** Swings the phone as somebody does who walks. */
    walk: (steps: number) =>
      page.evaluate(count => {
        let time = Number(document.body.dataset.time ?? performance.now())
        for (let step = 0; step < count; step++)
          for (const x of [9.8, 14, 9.8, 7]) {
            const event = Object.assign(new Event('devicemotion'), { accelerationIncludingGravity: { x, y: 0, z: 0 } })
            Object.defineProperty(event, 'timeStamp', { value: (time += 125) })
            dispatchEvent(event)
          }
        document.body.dataset.time = String(time)
      }, steps),
    reload: () => page.reload(),
    loseNetwork: (lost = true) => context.setOffline(lost),
    /** Locks it, or takes it out again. */
    putAway: (isAway = true) =>
      page.evaluate(hidden => {
        Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
        document.dispatchEvent(new Event('visibilitychange'))
      }, isAway),
    /** Keeps what an endpoint is asked back, or what `isMeant` of it, until the road calls what this answers. */
    async holdBack(endpoint: string, isMeant = (_asked: string) => true) {
      let letGo = () => {}
      const gone = new Promise<void>(resolve => (letGo = resolve))
      await page.route(callsOf(endpoint), async route => {
        const request = route.request()
        if (isMeant(request.postData() ?? '')) {
          asked.delete(request)
          await gone
        }
        await route.continue()
      })
      return letGo
    },
    /** The servers do what an endpoint is asked next, but their reply gets lost. */
    loseReply: (endpoint: string) =>
      page.route(callsOf(endpoint), async route => (await route.fetch(), route.abort()), { times: 1 }),
    /** What an endpoint is asked next gets a no in these words; with the code 401 the session has lapsed. */
    refuse: (endpoint: string, msg: string, code = 0) =>
      page.route(callsOf(endpoint), route => route.fulfill({ json: { success: false, code, msg, data: null } }), {
        times: 1,
      }),
    /** From now on an endpoint answers this, until the road calls what this answers. */
    async answer(endpoint: string, reply: object) {
      const calls = callsOf(endpoint)
      await page.route(calls, route => route.fulfill({ json: { code: 1, msg: '', data: null, ...reply } }))
      return () => page.unroute(calls)
    },
    /** Waits until the servers have so many of the picked files. */
    hasSent: (files = 1) =>
      page
        .locator('.upload-file:not(:has(.line-progress))')
        .nth(files - 1)
        .waitFor(),
    /** Waits until the app also starts, or finds a file, without a network. */
    isKept: (file = '/') =>
      page.evaluate(async path => {
        while (!(await caches.match(path))) await new Promise(resolve => setTimeout(resolve, 50))
      }, file),
    /** A browser without a finger at it has no keyboard, but can tell of one. */
    raiseKeyboard: () =>
      page.evaluate(() => {
        Object.defineProperty(visualViewport, 'height', { value: innerHeight - 320 })
        visualViewport!.dispatchEvent(new Event('resize'))
      }),
    /** As the phone's receiver says it: WGS-84. Waits until the app, which must be watching, has heard of it. */
    async moveTo(place: Geolocation) {
      await context.setGeolocation(place)
      await page.waitForFunction(longitude => Reflect.get(window, 'longitude') === longitude, place.longitude)
    },
  }
}

/** Runs in the page. */
export function prepare() {
  const { geolocation } = navigator
  const watch = geolocation.watchPosition.bind(geolocation)
  geolocation.watchPosition = (found, ...others) =>
    watch(
      position => {
        found(position)
        Reflect.set(window, 'longitude', position.coords.longitude)
      },
      ...others,
    )

  const isSeen = (element: Element) =>
    !element.closest('[inert]') && element.checkVisibility({ visibilityProperty: true })
  /** Somebody does something, maybe in a web page that the app shows: what comes of it is yet to come. */
  const begin = () => {
    const { documentElement, body } = (frameElement ?? document.documentElement).ownerDocument
    delete documentElement.dataset.told
    for (const element of body.querySelectorAll('*')) element.toggleAttribute('data-stood', isSeen(element))
  }
  for (const name of ['pointerdown', 'keydown', 'input']) addEventListener(name, begin, true)

  new MutationObserver(changes => {
    for (const { target, addedNodes } of changes) {
      for (let node: Node | null = target; node; node = node.parentNode)
        if (node instanceof Element) node.removeAttribute('data-stood')
      // A busy machine looks for words that pass when they are gone.
      for (const node of addedNodes) {
        if (!(node instanceof HTMLElement && node.role === 'status')) continue
        const { dataset } = document.documentElement
        dataset.told = `${dataset.told ?? ''} ${node.textContent}`
      }
    }
  }).observe(document, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['aria-label', 'placeholder'],
  })
}
