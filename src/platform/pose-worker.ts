import type { PoseLandmarker } from '@mediapipe/tasks-vision'

/**
 * Finds the body in one picture after the other, beside the page's own thread.
 * The library needs a classic worker, whose scripts share one scope and bring no imports.
 */
declare const self: {
  exports: Partial<typeof import('@mediapipe/tasks-vision')>
  importScripts(address: string): void
  postMessage(finding: Finding, move?: Transferable[]): void
  onmessage: (event: MessageEvent<VideoFrame | 'one'>) => void
}

/** x and y of the 33 points of each body as shares of the picture, also beyond it; empty when nobody is there. */
export type Finding = Float32Array | 'ready' | 'failed'

// The library tells its progress as errors.
console.error = console.debug

const FILES = { wasmLoaderPath: '/pose/wasm.js', wasmBinaryPath: '/pose/vision.wasm' }

async function start() {
  self.exports = {}
  self.importScripts('/pose/vision.js')
  const { PoseLandmarker } = self.exports
  const create = (delegate: 'GPU' | 'CPU') =>
    PoseLandmarker!.createFromOptions(FILES, {
      baseOptions: { modelAssetPath: '/pose/body.task', delegate },
      runningMode: 'VIDEO',
      numPoses: 2,
    })
  return hasGraphicsChip() ? create('GPU').catch(() => create('CPU')) : create('CPU')
}

/** Where the processor plays the graphics chip, it finds bodies sooner without the detour. */
function hasGraphicsChip() {
  const gl = new OffscreenCanvas(1, 1).getContext('webgl2')
  const info = gl?.getExtension('WEBGL_debug_renderer_info')
  return !!gl && !!info && !/swiftshader|llvmpipe/i.test(String(gl.getParameter(info.UNMASKED_RENDERER_WEBGL)))
}

/** It finds people who lie as well as those who stand: no picture needs turning. */
function find(finder: PoseLandmarker, image: VideoFrame) {
  const { landmarks } = finder.detectForVideo(image, performance.now())
  image.close()
  return Float32Array.from(landmarks.flat().flatMap(({ x, y }) => [x, y]))
}

start().then(
  finder => {
    self.onmessage = ({ data }) => {
      // To look for a second person in every frame takes time.
      if (data === 'one') return void finder.setOptions({ numPoses: 1 })
      const found = find(finder, data)
      self.postMessage(found, [found.buffer])
    }
    self.postMessage('ready')
  },
  () => self.postMessage('failed'),
)
