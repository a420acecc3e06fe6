import { onPhone, takeFastPhone, workTime } from './phone'

const POSITIONS = 6 * 3600

declare global {
  interface Window {
    /** Sends positions to the page, one for each second of the run. `withFrames` waits until each is drawn. */
    run(positions: number, withFrames: boolean): Promise<void>
  }
}

let results: ReturnType<typeof measure> | undefined
/** Measures a run of six hours with a position every second. This takes long, so all results come from a single run. */
export const longRun = (app: string) => (results ??= measure(app))

async function measure(app: string) {
  const phone = await takeFastPhone()
  const { page, devtools, putBack } = phone
  await page.addInitScript(replacePhone)
  await page.goto(`${app}/#/pages/sport/runStart?model=开始跑步&MusicListId=null`)
  await page.getByLabel('暂停').waitFor()

  /** Sends this number of positions to the page. Returns the milliseconds for which its script works on each. */
  const run = async (positions: number, withFrames = false) => {
    const tell = () =>
      page.evaluate(([positions, withFrames]) => window.run(positions, withFrames), [positions, withFrames] as const)
    return (await onPhone(phone, () => workTime(devtools, tell, 'ScriptDuration'))) / positions
  }
  const memory = async () => {
    await devtools.send('HeapProfiler.collectGarbage')
    const { usedSize } = await devtools.send('Runtime.getHeapUsage')
    return usedSize / 2 ** 20
  }
  const first = await run(POSITIONS / 2)
  const half = await memory()
  const second = await run(POSITIONS / 2)
  const growth = (await memory()) - half

  await page.getByLabel('地图').tap()
  await page.locator('.leaflet-container canvas').waitFor()
  const redraw = await run(60, true)
  await putBack()
  return { position: (first + second) / 2, growth, redraw }
}

/**
 * Runs in the page. Replaces the phone's positions, the servers' replies to them and the clock, so that hours pass
 * quickly.
 */
function replacePhone() {
  const heard = new Map<number, PositionCallback>()
  const began = Date.now()
  let seconds = 0
  Date.now = () => began + seconds * 1000 + performance.now()
  navigator.geolocation.watchPosition = found => {
    heard.set(heard.size + 1, found)
    return heard.size
  }
  navigator.geolocation.clearWatch = id => heard.delete(id)

  const { open, send } = XMLHttpRequest.prototype
  const places = new WeakMap<XMLHttpRequest, string[]>()
  XMLHttpRequest.prototype.open = function (method: string, url: string | URL) {
    const place = /saveCoordinate\?.*&lng=([\d.]+)&lat=([\d.]+)/.exec(String(url))
    if (place) places.set(this, place)
    open.call(this, method, url, true)
  }
  const answered = new ProgressEvent('load')
  XMLHttpRequest.prototype.send = function (body) {
    const place = places.get(this)
    if (!place) return send.call(this, body)
    const [, lng, lat] = place
    const data = { distance: seconds / 340, speed: '5’40', kilocalorie: Math.round(seconds / 5), lat, lng }
    const response = JSON.stringify({ code: 1, msg: '', data })
    Object.defineProperties(this, { status: { value: 200 }, response: { value: response } })
    queueMicrotask(() => this.onload?.(answered))
  }

  const next = new MessageChannel()
  window.run = async (positions, withFrames) => {
    for (let position = 0; position < positions; position++) {
      seconds++
      const coords = {
        latitude: 31.2 + Math.sin(seconds / 300) / 200,
        longitude: 122.9 + seconds / 35_000,
        accuracy: 6,
      } as GeolocationCoordinates
      for (const found of heard.values()) found({ coords, timestamp: Date.now() } as GeolocationPosition)
      // Gives the app time to handle the reply and to update the page, without waiting for a frame.
      for (let step = 0; step < 60; step++) await undefined
      // The browser has drawn the page by the second call of `requestAnimationFrame`.
      for (let call = 0; withFrames && call < 2; call++) await new Promise(go => requestAnimationFrame(go))
      await new Promise(go => {
        next.port1.onmessage = go
        next.port2.postMessage('')
      })
    }
  }
}
