import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'

/**
 * Only scripts of this very build run in the app, whatever comes in from elsewhere. Pictures, films and web pages may come
 * from anywhere: the servers name them. It stands in the page itself, so that no web server has to know the build.
 */
export const contentPolicy = (): Plugin => ({
  name: 'content-policy',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html) {
      const hashes = [...html.matchAll(/<script>(.*?)<\/script>/gs)].map(
        ([, script]) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`,
      )
      const content = [
        'default-src * blob: data:',
        `script-src 'self' 'wasm-unsafe-eval' ${hashes.join(' ')}`,
        "style-src 'self' 'unsafe-inline'",
        "object-src 'none'",
        "base-uri 'none'",
      ].join('; ')
      return [{ tag: 'meta', attrs: { 'http-equiv': 'Content-Security-Policy', content }, injectTo: 'head-prepend' }]
    },
  },
})
