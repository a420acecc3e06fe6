import type { PoseLandmarker } from '@mediapipe/tasks-vision'

/**
 * Finds bodies in the camera's pictures, in a worker, so that the page stays responsive. The library needs a classic
 * worker, which can't import modules.
 */
declare const self: {
  exports: Partial<typeof import('@mediapipe/tasks-vision')>
  importScripts(address: string): void
  postMessage(finding: DetectorMessage, move?: Transferable[]): void
  onmessage: (event: MessageEvent<Picture | 'one'>) => void
}

export type Picture = VideoFrame | ImageBitmap
/** Why no bodies can be found: the network has failed, the browser is too old, or something else. */
export type DetectionFailure = 'offline' | 'outdated' | 'blind'
/**
 * A message of this worker. A number is the progress of loading, up to 1. A text says why no bodies can be found. An
 * array holds x and y of the 33 points of each body, as shares of the picture's size. Points may lie outside the
 * picture, and the array is empty if nobody is there.
 */
export type DetectorMessage = number | Float32Array | DetectionFailure

// The library logs its progress as errors.
console.error = console.debug

/**
 * Slightly more than the unpacked size of the library and its model. Once both are loaded, the library still has to
 * start, so the progress isn't complete yet.
 */
const TOTAL_BYTES = 15_500_000
let fetchedBytes = 0

async function start(): Promise<DetectionFailure | 1> {
  // Before iOS 17, workers have no canvas with WebGL.
  const canvas = typeof OffscreenCanvas === 'undefined' ? undefined : new OffscreenCanvas(1, 1)
  const gl = canvas?.getContext('webgl2')
  if (!gl) return 'outdated'

  let files: string[]
  try {
    self.exports = {}
    self.importScripts('/pose/vision.js')
    files = await Promise.all([loadFile('/pose/vision.wasm', 'application/wasm'), loadFile('/pose/body.task')])
  } catch {
    return 'offline'
  }
  try {
    const finder = await createFinder(files, hasGraphicsChip(gl))
    self.onmessage = ({ data }) => {
      // Searching each picture for a second person takes time, so the page can turn that off.
      if (data === 'one') return void finder.setOptions({ numPoses: 1 })
      const found = find(finder, data)
      self.postMessage(found, [found.buffer])
    }
    return 1
  } catch {
    return 'blind'
  }
}

/** Loads a file and reports the progress. Returns an address for the file. */
async function loadFile(path: string, type = '') {
  const { ok, body } = await fetch(path)
  if (!ok || !body) throw new Error(`No ${path}`)
  const counter = new TransformStream<Uint8Array, Uint8Array>({
    transform(part, on) {
      fetchedBytes += part.length
      self.postMessage(Math.min(0.99, fetchedBytes / TOTAL_BYTES))
      on.enqueue(part)
    },
  })
  const file = await new Response(body.pipeThrough(counter), { headers: { 'Content-Type': type } }).blob()
  return URL.createObjectURL(file)
}

function createFinder([wasmBinaryPath, modelAssetPath]: string[], onChip: boolean) {
  const create = (delegate: 'GPU' | 'CPU') =>
    self.exports.PoseLandmarker!.createFromOptions(
      { wasmLoaderPath: '/pose/wasm.js', wasmBinaryPath },
      {
        baseOptions: { modelAssetPath, delegate },
        runningMode: 'VIDEO',
        numPoses: 2,
        // The library believes that on an iPhone, only Safari has a canvas. So it is given one here.
        canvas: new OffscreenCanvas(1, 1),
      },
    )
  return onChip ? create('GPU').catch(() => create('CPU')) : create('CPU')
}

/**
 * Whether the phone has a real graphics chip. If the processor only simulates one, bodies are found faster without this
 * simulation.
 */
function hasGraphicsChip(gl: WebGL2RenderingContext) {
  const info = gl.getExtension('WEBGL_debug_renderer_info')
  return !!info && !/swiftshader|llvmpipe/i.test(String(gl.getParameter(info.UNMASKED_RENDERER_WEBGL)))
}

/** Finds the bodies in a picture. It also recognises people who are lying, so no picture has to be turned. */
function find(finder: PoseLandmarker, picture: Picture) {
  const { landmarks } = finder.detectForVideo(picture, performance.now())
  picture.close()
  return Float32Array.from(landmarks.flat().flatMap(({ x, y }) => [x, y]))
}

void start().then(outcome => self.postMessage(outcome))
