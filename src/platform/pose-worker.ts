import type { PoseLandmarker } from '@mediapipe/tasks-vision'

/**
 * Finds the body in one picture after the other, beside the page's own thread.
 * Its library needs a classic worker, whose scripts share one global scope.
 */
type Library = typeof import('@mediapipe/tasks-vision')
const scope = self as unknown as DedicatedWorkerGlobalScope & { exports: Partial<Library> }

export interface Task {
  image: ImageBitmap | VideoFrame
  /** How far the picture must be turned clockwise so that up is up. */
  turn: number
}
/** x, y (both from 0 to 1) and visibility of 33 points for each body seen. */
export type Finding = Float32Array | 'ready' | 'failed'

const FILES = { wasmLoaderPath: '/pose/wasm.js', wasmBinaryPath: '/pose/vision.wasm' }

const landmarker = start()
landmarker.then(
  () => scope.postMessage('ready' satisfies Finding),
  () => scope.postMessage('failed' satisfies Finding),
)

async function start() {
  scope.exports = {}
  scope.importScripts('/pose/vision.js')
  const { PoseLandmarker } = scope.exports as Library
  const create = (delegate: 'GPU' | 'CPU') =>
    PoseLandmarker.createFromOptions(FILES, {
      baseOptions: { modelAssetPath: '/pose/body.task', delegate },
      runningMode: 'VIDEO',
    })
  if (!hasGraphicsChip()) return create('CPU')
  return create('GPU').catch(() => create('CPU'))
}

/** Where the processor plays the graphics chip, it finds bodies sooner without the detour. */
function hasGraphicsChip() {
  const gl = new OffscreenCanvas(1, 1).getContext('webgl2')
  const info = gl?.getExtension('WEBGL_debug_renderer_info')
  const name = String(gl?.getParameter(info ? info.UNMASKED_RENDERER_WEBGL : gl.RENDERER) ?? '')
  return gl !== null && !/swiftshader|llvmpipe|software/i.test(name)
}

scope.onmessage = async ({ data: { image, turn } }: MessageEvent<Task>) => {
  const found = detect(await landmarker, image, turn)
  image.close()
  scope.postMessage(found, [found.buffer])
}

function detect(body: PoseLandmarker, image: Task['image'], rotationDegrees: number) {
  const { landmarks } = body.detectForVideo(image, { rotationDegrees }, performance.now())
  return Float32Array.from(landmarks.flat().flatMap(({ x, y, visibility }) => [x, y, visibility]))
}
