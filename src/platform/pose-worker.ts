import type { PoseLandmarker } from '@mediapipe/tasks-vision'

/**
 * Finds the body in one picture after the other, beside the page's own thread.
 * The library needs a classic worker, whose scripts share one scope and bring no imports.
 */
declare const self: {
  exports: Partial<typeof import('@mediapipe/tasks-vision')>
  importScripts(address: string): void
  postMessage(finding: Finding, move?: Transferable[]): void
  onmessage: (event: MessageEvent<Picture | 'one'>) => void
}

export type Picture = VideoFrame | ImageBitmap
/** Why nothing will be found: the network, a browser that can't do it, or something else. */
export type Blindness = 'offline' | 'outdated' | 'blind'
/**
 * How much of the way to the start is done, up to 1. From then on, x and y of the 33 points of each body
 * as shares of the picture, also beyond it; empty when nobody is there.
 */
export type Finding = number | Float32Array | Blindness

// The library tells its progress as errors.
console.error = console.debug

/** Both large files, unpacked, and a little for the start itself. */
const BYTES = 15_500_000
let fetched = 0

async function start(): Promise<Blindness | 1> {
  // Before iOS 17 there is none beside the page.
  const canvas = typeof OffscreenCanvas === 'undefined' ? undefined : new OffscreenCanvas(1, 1)
  const gl = canvas?.getContext('webgl2')
  if (!gl) return 'outdated'

  let files: string[]
  try {
    self.exports = {}
    self.importScripts('/pose/vision.js')
    files = await Promise.all([bring('/pose/vision.wasm', 'application/wasm'), bring('/pose/body.task')])
  } catch {
    return 'offline'
  }
  try {
    const finder = await createFinder(files, hasGraphicsChip(gl))
    self.onmessage = ({ data }) => {
      // To look for a second person in every frame takes time.
      if (data === 'one') return void finder.setOptions({ numPoses: 1 })
      const found = find(finder, data)
      self.postMessage(found, [found.buffer])
    }
    return 1
  } catch {
    return 'blind'
  }
}

/** Fetches a file, telling how far it is. Answers an address for it. */
async function bring(path: string, type = '') {
  const { ok, body } = await fetch(path)
  if (!ok || !body) throw new Error(`No ${path}`)
  const counter = new TransformStream<Uint8Array, Uint8Array>({
    transform(part, on) {
      fetched += part.length
      self.postMessage(Math.min(0.99, fetched / BYTES))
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
        // Without one, the library takes every browser on an iPhone but its own for one that has none.
        canvas: new OffscreenCanvas(1, 1),
      },
    )
  return onChip ? create('GPU').catch(() => create('CPU')) : create('CPU')
}

/** Where the processor plays the graphics chip, it finds bodies sooner without the detour. */
function hasGraphicsChip(gl: WebGL2RenderingContext) {
  const info = gl.getExtension('WEBGL_debug_renderer_info')
  return !!info && !/swiftshader|llvmpipe/i.test(String(gl.getParameter(info.UNMASKED_RENDERER_WEBGL)))
}

/** It finds people who lie as well as those who stand: no picture needs turning. */
function find(finder: PoseLandmarker, picture: Picture) {
  const { landmarks } = finder.detectForVideo(picture, performance.now())
  picture.close()
  return Float32Array.from(landmarks.flat().flatMap(({ x, y }) => [x, y]))
}

void start().then(outcome => self.postMessage(outcome))
