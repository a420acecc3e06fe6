import { join } from 'node:path'
import { build, type Plugin } from 'vite'
import { compileTemplate } from 'vue/compiler-sfc'
import { takePhone } from '../phone'

/**
 * Puts beside the app what its first page would be without it: the same elements, styles and pictures,
 * drawn by the framework alone. What the app takes longer is what the app costs. Answers the address.
 */
export async function buildBare(app: string, dist: string) {
  const { page, putBack } = await takePhone()
  await page.goto(app, { waitUntil: 'networkidle' })
  const source = await page.locator('#app').innerHTML()
  const href = (await page.locator('link[rel=stylesheet]').first().getAttribute('href')) ?? ''
  await putBack()

  const firstPage: Plugin = {
    name: 'first-page',
    resolveId: id => (id === '/first-page.js' ? id : undefined),
    load(id) {
      if (id !== '/first-page.js') return
      const { code } = compileTemplate({ source, id, filename: id, transformAssetUrls: false })
      return `${code}\nimport { createApp } from 'vue'\ncreateApp({ render }).mount('#app')`
    },
    transformIndexHtml: () => [{ tag: 'link', attrs: { rel: 'stylesheet', href } }],
  }
  await build({
    configFile: false,
    logLevel: 'error',
    root: import.meta.dirname,
    base: '/bare/',
    plugins: [firstPage],
    build: { outDir: join(dist, 'bare') },
  })
  return `${app}/bare/`
}
