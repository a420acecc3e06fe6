import { prepareZXingModule } from 'barcode-detector/ponyfill'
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

const camera = Object.assign(document.createElement('video'), { videoWidth: 1080, videoHeight: 1920 })

test('reads codes as soon as the network is back, if it failed at the first scan', async () => {
  vi.useFakeTimers()
  vi.mocked(prepareZXingModule).mockRejectedValueOnce(new Error('No network'))
  await expect(readCode(camera)).rejects.toThrow()
  await vi.advanceTimersByTimeAsync(2000)
  expect(await readCode(camera)).toBeDefined()
  vi.useRealTimers()
})

test("reads the code in the scanner's frame, even if the camera sees others", async () => {
  expect(await readCode(camera)).toBe('locker')
})
