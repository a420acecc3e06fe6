import { openOverlay, raiseToast } from './dialogs'
import { tryLater } from './http'

/**
 * Lets the user scan a QR code or bar code with the camera or, unless `cameraOnly`, from a picture. Returns undefined
 * if the user cancels.
 */
export async function scan({ cameraOnly = false } = {}) {
  const { default: ScannerView } = await import('./ScannerView.vue')
  const text = openOverlay<string>(ScannerView, { cameraOnly })
  // Staff who scan one code after another still have to read what the servers said about the last one.
  raiseToast()
  return text
}

/**
 * Returns the text of the code in a picture. If the camera sees several, returns the one nearest to the middle, where
 * the scanner shows its frame.
 */
export async function readCode(picture: Blob | HTMLVideoElement) {
  const detector = await (detectorReady ??= openDetector())
  const codes = await detector.detect(picture)
  if (picture instanceof HTMLVideoElement) {
    const { videoWidth, videoHeight } = picture
    const distance = ({ boundingBox: { x, y, width, height } }: (typeof codes)[number]) =>
      Math.hypot(x + width / 2 - videoWidth / 2, y + height / 2 - videoHeight / 2)
    codes.sort((one, other) => distance(one) - distance(other))
  }
  return codes[0]?.rawValue || undefined
}

let detectorReady: ReturnType<typeof openDetector> | undefined

/** Loads the detector. If the network fails, `readCode` loads it again two seconds later. */
async function openDetector() {
  try {
    const [{ BarcodeDetector, prepareZXingModule }, { default: address }] = await Promise.all([
      import('barcode-detector/ponyfill'),
      import('zxing-wasm/reader/zxing_reader.wasm?url'),
    ])
    await prepareZXingModule({ overrides: { locateFile: () => address }, fireImmediately: true })
    return new BarcodeDetector()
  } catch (error) {
    tryLater(() => (detectorReady = undefined), 2000)
    throw error
  }
}
