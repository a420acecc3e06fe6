import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import type { Plugin } from 'vite'
import { poseModel } from './model.ts'

const require = createRequire(import.meta.url)
const library = dirname(require.resolve('@mediapipe/tasks-vision'))

/**
 * What finds bodies in pictures, as the pose worker asks for it. The browser fetches nothing from elsewhere: that is why
 * package.json holds @mediapipe/tasks-vision at 0.10.21, for later ones call an outside host.
 */
const FILES: Record<string, [type: string, read: () => Uint8Array]> = {
  'pose/vision.js': ['text/javascript', () => readFileSync(join(library, 'vision_bundle.cjs'))],
  'pose/wasm.js': ['text/javascript', () => readFileSync(join(library, 'wasm/vision_wasm_internal.js'))],
  'pose/vision.wasm': ['application/wasm', () => readFileSync(join(library, 'wasm/vision_wasm_internal.wasm'))],
  'pose/body.task': ['application/octet-stream', poseModel],
  // The packages name their licence without giving its words.
  'pose/LICENSE': ['text/plain', () => readFileSync(join(dirname(require.resolve('flatbuffers')), '../LICENSE'))],
}

export const poseFiles = (): Plugin => ({
  name: 'pose-files',
  configureServer(server) {
    server.middlewares.use((request, response, next) => {
      const file = FILES[request.url?.slice(1) ?? '']
      if (!file) return next()
      response.setHeader('Content-Type', file[0])
      response.setHeader('Cache-Control', 'max-age=86400')
      response.end(file[1]())
    })
  },
  // The worker is no module, but the compiler marks whatever names types of others as one.
  transform: {
    order: 'post',
    filter: { id: /pose-worker/ },
    handler: code => code.replace(/^export \{\};?$/m, ''),
  },
  generateBundle() {
    for (const [fileName, [, read]] of Object.entries(FILES)) this.emitFile({ type: 'asset', fileName, source: read() })
  },
})
