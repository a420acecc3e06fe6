import { lay } from './dialogs'

/** Reads a QR or bar code from the camera, or from a picture as well. Answers nothing when the user leaves. */
export async function scan({ cameraOnly = false } = {}) {
  const { default: ScannerView } = await import('./ScannerView.vue')
  return lay<string>(ScannerView, { cameraOnly })
}

/** Answers the text of the first code in a picture. */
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
