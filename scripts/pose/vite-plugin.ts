import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import type { Plugin } from 'vite'
import { poseModel } from './model.ts'

const require = createRequire(import.meta.url)
const library = dirname(require.resolve('@mediapipe/tasks-vision'))

/**
 * The files of the pose detection, by their address. Browsers must load nothing from other hosts, so package.json keeps
 * @mediapipe/tasks-vision at 0.10.21: later versions send requests to another host.
 */
const FILES: Record<string, [type: string, read: () => Uint8Array]> = {
  'pose/vision.js': ['text/javascript', () => readFileSync(join(library, 'vision_bundle.cjs'))],
  'pose/wasm.js': ['text/javascript', () => readFileSync(join(library, 'wasm/vision_wasm_internal.js'))],
  'pose/vision.wasm': ['application/wasm', () => readFileSync(join(library, 'wasm/vision_wasm_internal.wasm'))],
  'pose/body.task': ['application/octet-stream', poseModel],
  // The packages of the pose detection don't contain the text of their licence. flatbuffers has the same licence, and
  // its text.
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
  // Removes the `export {}` with which the compiler ends the worker of the pose detection. The worker imports types,
  // but isn't a module.
  transform: {
    order: 'post',
    filter: { id: /pose-worker/ },
    handler: code => code.replace(/^export \{\};?$/m, ''),
  },
  generateBundle() {
    for (const [fileName, [, read]] of Object.entries(FILES)) this.emitFile({ type: 'asset', fileName, source: read() })
  },
})
