import { openOverlay } from './dialogs'

/**
 * Lets the user scan a QR code or bar code with the camera or, unless `cameraOnly`, from a picture. Returns undefined
 * if the user cancels.
 */
export async function scan({ cameraOnly = false } = {}) {
  const { default: ScannerView } = await import('./ScannerView.vue')
  return openOverlay<string>(ScannerView, { cameraOnly })
}

/** Returns the text of the first code in a picture. */
export async function readCode(picture: Blob | HTMLVideoElement) {
  const detector = await (detectorReady ??= openDetector())
  const [code] = await detector.detect(picture)
  return code?.rawValue || undefined
}

let detectorReady: ReturnType<typeof openDetector> | undefined

async function openDetector() {
  const [{ BarcodeDetector, prepareZXingModule }, { default: address }] = await Promise.all([
    import('barcode-detector/ponyfill'),
    import('zxing-wasm/reader/zxing_reader.wasm?url'),
  ])
  prepareZXingModule({ overrides: { locateFile: () => address } })
  return new BarcodeDetector()
}
