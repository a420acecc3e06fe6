import { join } from 'node:path'
import { build, type Plugin } from 'vite'
import { compileTemplate } from 'vue/compiler-sfc'
import { takePhone } from '../phone'

interface Page {
  markup: string
  /** Address of the page's style sheet. */
  style?: string
}

/** Reads the markup of the app's first page, and the address of its style sheet. */
export async function firstPageOf(app: string): Promise<Page> {
  const { page, putBack } = await takePhone()
  await page.goto(app, { waitUntil: 'networkidle' })
  const markup = await page.locator('#app').innerHTML()
  const style = await page.locator('link[rel=stylesheet]').first().getAttribute('href')
  await putBack()
  return { markup, style: style ?? undefined }
}

/**
 * Builds a page with this markup and nothing but the framework, to compare the app's speed with it. Returns the page's
 * address.
 */
export async function buildBaselinePage(app: string, dist: string, { markup: source, style: href }: Page) {
  const drawn: Plugin = {
    name: 'drawn',
    resolveId: id => (id === '/page.js' ? id : undefined),
    load(id) {
      if (id !== '/page.js') return
      const { code } = compileTemplate({ source, id, filename: id, transformAssetUrls: false })
      return `${code}\nimport { createApp } from 'vue'\ncreateApp({ render }).mount('#app')`
    },
    transformIndexHtml: () => (href ? [{ tag: 'link', attrs: { rel: 'stylesheet', href } }] : []),
  }
  await build({
    configFile: false,
    logLevel: 'error',
    root: import.meta.dirname,
    base: '/first-page/',
    plugins: [drawn],
    define: { __VUE_OPTIONS_API__: 'false' },
    build: { outDir: join(dist, 'first-page') },
  })
  return `${app}/first-page/`
}
