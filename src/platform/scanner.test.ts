import { expect, test, vi } from 'vitest'
import { readCode } from './scanner'

const code = (rawValue: string, x: number, y: number) => ({ rawValue, boundingBox: new DOMRect(x, y, 300, 300) })

vi.mock('zxing-wasm/reader/zxing_reader.wasm?url', () => ({ default: '' }))
vi.mock('barcode-detector/ponyfill', () => ({
  prepareZXingModule: vi.fn(),
  BarcodeDetector: class {
    detect = async () => [code('payment', 0, 0), code('locker', 390, 810), code('advertisement', 700, 1500)]
  },
}))

test("reads the code in the scanner's frame, even if the camera sees others", async () => {
  const camera = Object.assign(document.createElement('video'), { videoWidth: 1080, videoHeight: 1920 })
  expect(await readCode(camera)).toBe('locker')
})
