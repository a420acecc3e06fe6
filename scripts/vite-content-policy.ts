import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'

/**
 * Adds a policy to the page by which only scripts of this build run in the app. Pictures, videos and web pages may come
 * from anywhere, as the servers name them. The policy is in the page itself, so that web servers needn't know the
 * build.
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
