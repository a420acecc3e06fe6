import type { BrowserContext, Geolocation, Page } from 'playwright-core'

/** What somebody does with the phone in hand. Words are found where they can be seen: not on covered pages. */
export function phoneOf(page: Page, context: BrowserContext) {
  const seen = (words: string) =>
    page
      .getByText(words)
      .or(page.getByLabel(words))
      .or(page.getByPlaceholder(words))
      .and(page.locator(':not([inert] *)'))
      .filter({ visible: true })
      .first()

  return {
    tap: (words: string) => seen(words).tap(),
    /** Keeps a finger on it; its middle must not move away. */
    async hold(words: string, ms = 4000) {
      const { x, y, width, height } = (await seen(words).boundingBox())!
      await page.mouse.move(x + width / 2, y + height / 2)
      await page.mouse.down()
      await page.waitForTimeout(ms)
      await page.mouse.up()
    },
    async type(field: string, text: string) {
      await seen(field).waitFor()
      // A sheet on its way out still holds the focus.
      await page.locator('dialog.over-leave-active').first().waitFor({ state: 'detached' })
      await seen(field).fill(text)
    },
    sees: (words: string) => seen(words).waitFor(),
    /** Waits until the words are gone. */
    misses: (words: string) => seen(words).waitFor({ state: 'hidden' }),
    /** Waits until the page lies on top. */
    isOn: (path: string) => page.locator(`[data-page="${path.replace(/^\//, '')}"]:not([inert])`).waitFor(),
    /** The back key or gesture. */
    back: () => page.evaluate(() => history.back()),
    reload: () => page.reload(),
    loseNetwork: (lost = true) => context.setOffline(lost),
    /** A browser without a finger at it has no keyboard, but can tell of one. */
    raiseKeyboard: () =>
      page.evaluate(() => {
        Object.defineProperty(visualViewport, 'height', { value: innerHeight - 320 })
        visualViewport!.dispatchEvent(new Event('resize'))
      }),
    /** As the phone's receiver says it: WGS-84. */
    moveTo: (place: Geolocation) => context.setGeolocation(place),
  }
}
