import { chromium, type CDPSession, type Page } from 'playwright-core'
import { getChromium } from '../chromium'

const browser = await chromium.launch(getChromium())
export const closeBrowser = () => browser.close()

/**
 * Opens a page as on a phone, with `storage` in its `localStorage`. The page runs `rate` times slower than this
 * machine.
 */
export async function takePhone(storage: Record<string, string> = {}, rate = 4) {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 }, isMobile: true, hasTouch: true })
  await context.addInitScript(stored => Object.assign(localStorage, stored), storage)
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate })
  return { page, devtools, putBack: () => context.close() }
}
export type Phone = Awaited<ReturnType<typeof takePhone>>

/** A phone as fast as this machine. `onPhone` converts the times that are measured on it. */
export const takeFastPhone = () => takePhone({}, 1)

/**
 * Returns the milliseconds until the element is drawn and the page reacts. The page measures this itself, as checks
 * from outside would slow it down.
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

/**
 * Returns the milliseconds of processor time that an action takes in the page, or only those of its script. Other work
 * on this machine doesn't count.
 */
export async function workTime(
  devtools: CDPSession,
  action: () => Promise<unknown>,
  kind: 'ThreadTime' | 'ScriptDuration' = 'ThreadTime',
) {
  const read = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === kind)!.value * 1000
  }
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' })
  const before = await read()
  await action()
  return (await read()) - before
}

export const median = (values: number[]) => values.toSorted((a, b) => a - b)[values.length >> 1]

/** Time that the sample work in `yardstick` takes on the phone for which the limits are set. */
const PHONE_YARDSTICK_MS = 140

/**
 * Measures a time on this machine, and converts it to the phone for which the limits are set. `yardstick` runs before
 * and after, to see how fast this machine is at the moment: so the limits hold on any machine, even if it is busy.
 */
export async function onPhone({ page, devtools }: Phone, measure: () => Promise<number>) {
  const works: number[] = []
  const weigh = async () => {
    for (let round = 0; round < 5; round++) works.push(await workTime(devtools, () => page.evaluate(yardstick)))
  }
  await weigh()
  const ms = await measure()
  await weigh()
  return (ms / median(works)) * PHONE_YARDSTICK_MS
}

/**
 * Sample work that shows how fast this machine is. Runs in the page, and builds and lays out the same rows each time,
 * as pages do.
 */
function yardstick() {
  const box = document.body.appendChild(document.createElement('div'))
  for (let round = 0; round < 10; round++) {
    const rows = Array.from({ length: 200 }, (_, id) => ({ id, name: `跑友 ${id}` }))
    box.replaceChildren(
      ...rows.map(({ id, name }) => {
        const row = document.createElement('p')
        row.className = `row-${id % 7}`
        row.append(name)
        return row
      }),
    )
    box.getBoundingClientRect()
  }
  box.remove()
}

/** Returns the milliseconds of the longest task during an action. For that long, the page doesn't react. */
export async function longestTask(page: Page, action: () => Promise<unknown>) {
  await browser.startTracing(page, { categories: ['devtools.timeline', 'disabled-by-default-devtools.timeline'] })
  await action()
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] }
  const isMain = new Set(
    traceEvents.filter(({ args }) => args.name === 'CrRendererMain').map(({ pid, tid }) => `${pid} ${tid}`),
  )
  const tasks = traceEvents.filter(({ name, pid, tid }) => name === 'RunTask' && isMain.has(`${pid} ${tid}`))
  return Math.max(0, ...tasks.map(({ tdur = 0 }) => tdur / 1000))
}

interface TraceEvent {
  name: string
  pid: number
  tid: number
  /** Microseconds of processor time. */
  tdur?: number
  args: { name?: string }
}
