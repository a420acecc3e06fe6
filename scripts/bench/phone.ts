import { chromium, type CDPSession, type Page } from 'playwright-core'
import { getChromium } from '../chromium'

const browser = await chromium.launch(getChromium())
export const putAway = () => browser.close()

/** A phone with nothing stored, its processor four times slower than this machine's. */
export async function takePhone(storage: Record<string, string> = {}) {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 }, isMobile: true, hasTouch: true })
  await context.addInitScript(stored => Object.assign(localStorage, stored), storage)
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return { page, devtools, putBack: () => context.close() }
}

/**
 * Milliseconds from the first byte until what the selector names is drawn and the page answers.
 * The page says so by itself: whoever asks from outside holds it up.
 */
export async function timeUntilUsable(page: Page, address: string, selector: string) {
  await page.addInitScript(selector => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector(selector)) return
      observer.disconnect()
      requestAnimationFrame(() => setTimeout(() => console.debug('usable', performance.now())))
    }).observe(document, { childList: true, subtree: true })
  }, selector)
  const said = page.waitForEvent('console', message => message.text().startsWith('usable'))
  await page.goto(address)
  return Number((await said).text().split(' ')[1])
}

/** Milliseconds of script that run until the action has settled. */
export async function scriptTime(devtools: CDPSession, action: () => Promise<unknown>) {
  const read = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics')
    return metrics.find(metric => metric.name === 'ScriptDuration')!.value * 1000
  }
  await devtools.send('Performance.enable')
  const before = await read()
  await action()
  return (await read()) - before
}

/** Milliseconds of the longest task while the action goes on: for that long the page does not answer. */
export async function longestTask(page: Page, action: () => Promise<unknown>) {
  await browser.startTracing(page, { categories: ['devtools.timeline', 'disabled-by-default-devtools.timeline'] })
  await action()
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] }
  const isMain = new Set(
    traceEvents.filter(({ args }) => args.name === 'CrRendererMain').map(({ pid, tid }) => `${pid} ${tid}`),
  )
  const tasks = traceEvents.filter(({ name, pid, tid }) => name === 'RunTask' && isMain.has(`${pid} ${tid}`))
  return Math.max(0, ...tasks.map(({ dur = 0 }) => dur / 1000))
}

interface TraceEvent {
  name: string
  pid: number
  tid: number
  /** Microseconds. */
  dur?: number
  args: { name?: string }
}
