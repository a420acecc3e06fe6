import { chromium, type Worker } from 'playwright-core'
import { cameraVideoOf } from '../../tests/camera-video'
import { getChromium } from '../chromium'

const MEASURED_MS = 4000
const FRAMES_PER_SECOND = 30

let opened: Promise<Worker> | undefined
let close = () => Promise.resolve()
export const closeCamera = () => close()

/**
 * Returns how many times more pictures the pose detection could search if the page passed them on without delay.
 * Pictures beyond the camera's 30 a second don't count.
 */
export async function detectorSlowdown(app: string) {
  const detector = await (opened ??= openCamera(app))
  const { found, busy } = await detector.evaluate(async ms => {
    const work = self.onmessage!
    let [found, busy] = [0, 0]
    self.onmessage = event => {
      const start = performance.now()
      work.call(self, event)
      busy += performance.now() - start
      found++
    }
    await new Promise(done => setTimeout(done, ms))
    self.onmessage = work
    return { found, busy }
  }, MEASURED_MS)
  return Math.min(found / busy, FRAMES_PER_SECOND / 1000) / (found / MEASURED_MS)
}

async function openCamera(app: string) {
  const video = await cameraVideoOf('shoulderKnee3')
  const browser = await chromium.launch({
    ...getChromium(),
    args: [
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      `--use-file-for-fake-video-capture=${video}`,
    ],
  })
  close = () => browser.close()
  const page = await browser.newPage({ viewport: { width: 375, height: 812 }, isMobile: true })
  const worker = page.waitForEvent('worker')
  await page.goto(`${app}/#/pages/PoseAICode/shoulderKnee3-0?model=1`)
  await page.getByText('00:01').waitFor()
  return worker
}
