import type { BrowserContext, Geolocation, Page, Request } from 'playwright-core'

/** Pages and sheets that are opening or closing. Tests don't read, tap or type until these have stopped moving. */
const MOVING_SELECTOR = ":is(.page, dialog, .van-popup):is([class*='-enter-active'], [class*='-leave-active'])"
/**
 * Matches just after the page has changed. The app may then ignore a tap, as the user may have meant what was there
 * before.
 */
const SETTLING_SELECTOR = 'html[data-settling]'
/** Longest wait for replies. Some never come, because the test holds them back. */
const MAX_REPLY_WAIT_MS = 5000

const callsOf = (endpoint: string) => new RegExp(`/${endpoint}(\\?|$)`)

/**
 * A phone in the hands of a user. Words are found only where they are visible, not on covered pages. Every action waits
 * until no page or sheet is moving, also if the test uses `page` directly or acts in an embedded web page.
 */
export function phoneOf(page: Page, context: BrowserContext, hasRealClock = false) {
  const untilGone = (selector: string) => page.waitForFunction(found => !document.querySelector(found), selector)
  /** Waits until no page or sheet is moving, and until the app ignores no taps. */
  async function rest() {
    await untilGone(MOVING_SELECTOR)
    if (hasRealClock) await untilGone(SETTLING_SELECTOR)
    // The app may ignore taps for most of a second. It measures that with the phone's clock, which can be moved forward.
    else while (await page.locator(SETTLING_SELECTOR).count()) await page.clock.runFor(100)
  }
  void page.addLocatorHandler(page.locator(`body:has(${MOVING_SELECTOR}), ${SETTLING_SELECTOR} body`), rest, {
    noWaitAfter: true,
  })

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
    const end = Date.now() + MAX_REPLY_WAIT_MS
    while (asked.size && Date.now() < end) {
      await new Promise(resolve => setTimeout(resolve, 20))
      // The app may send another request because of this reply, so it gets time for that.
      if (!asked.size) await page.evaluate(() => {})
    }
  }
  /**
   * Moves the phone's clock forward: timers that end in this time run at once. Waits for open replies first, as on a
   * real phone they would arrive before those timers end.
   */
  async function wait(seconds: number) {
    await hearReplies()
    await page.clock.runFor(seconds * 1000)
  }

  return {
    wait,
    /** Taps an element, but not in a busy button: it waits until the button is ready again. */
    tap: (words: string) =>
      seen(words).and(page.locator(':not(button[aria-busy=true], button[aria-busy=true] *)')).tap(),
    /** Keeps a finger on the middle of an element, which must not move away meanwhile. */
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
    /**
     * Waits for words that have appeared since the last tap or input, even if they have vanished again. Words that were
     * there before don't count.
     */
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
    /**
     * Presses the back key. Before that, it touches the screen: only then does the app add its open pages to the
     * browser's history.
     */
    async back() {
      await rest()
      await page.evaluate(async () => {
        for (const touch of ['pointerdown', 'pointerup']) dispatchEvent(new Event(touch))
        const step = new Promise(resolve => addEventListener('popstate', resolve, { once: true }))
        history.back()
        await step
      })
    },
    /** Moves the phone as if its user took so many steps. */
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
    /** Locks the phone or, with `false`, unlocks it. */
    putAway: (isAway = true) =>
      page.evaluate(hidden => {
        Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
        document.dispatchEvent(new Event('visibilitychange'))
      }, isAway),
    /**
     * Holds back requests to an endpoint, or only those whose body `isMeant` accepts. Returns the function that lets
     * them go on.
     */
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
    /** The servers handle the next request to an endpoint, but their reply gets lost. */
    loseReply: (endpoint: string) =>
      page.route(callsOf(endpoint), async route => (await route.fetch(), route.abort()), { times: 1 }),
    /**
     * The next request to an endpoint is refused with this message. The code 401 means that the session has expired.
     */
    refuse: (endpoint: string, msg: string, code = 0) =>
      page.route(callsOf(endpoint), route => route.fulfill({ json: { success: false, code, msg, data: null } }), {
        times: 1,
      }),
    /** From now on, an endpoint gives this reply. Returns the function that ends this. */
    async answer(endpoint: string, reply: object) {
      const calls = callsOf(endpoint)
      await page.route(calls, route => route.fulfill({ json: { code: 1, msg: '', data: null, ...reply } }))
      return () => page.unroute(calls)
    },
    /** Waits until this number of picked files is uploaded. Failed uploads count, too. */
    hasSent: (files = 1) =>
      page
        .locator('.upload-file:not(:has(.line-progress))')
        .nth(files - 1)
        .waitFor(),
    /**
     * Waits until a file is stored on the phone, so that it also opens offline. Once the start page (`/`) is stored, the
     * whole app starts offline.
     */
    isKept: (file = '/') =>
      page.evaluate(async path => {
        while (!(await caches.match(path))) await new Promise(resolve => setTimeout(resolve, 50))
      }, file),
    /**
     * Makes the visible part of the page smaller, as a phone's keyboard does. The browser has no such keyboard here.
     */
    raiseKeyboard: () =>
      page.evaluate(() => {
        Object.defineProperty(visualViewport, 'height', { value: innerHeight - 320 })
        visualViewport!.dispatchEvent(new Event('resize'))
      }),
    /**
     * Moves the phone to a place in WGS-84, as GPS reports it. Waits until the app has got the position, so the app
     * must be watching it.
     */
    async moveTo(place: Geolocation) {
      await context.setGeolocation(place)
      await page.waitForFunction(longitude => Reflect.get(window, 'longitude') === longitude, place.longitude)
    },
  }
}

/**
 * Runs in each page before the app. Notes which texts are new, for `sees`, and which position the app has got, for
 * `moveTo`.
 */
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
  /**
   * Runs whenever the user taps or types, also in an embedded web page. Marks everything visible as old, so that `sees`
   * finds only what appears afterwards.
   */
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
      // Notes messages that soon vanish again: on a busy machine, the test may look for them too late.
      for (const node of addedNodes) {
        if (!(node instanceof HTMLElement && node.closest('[role=status]'))) continue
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
