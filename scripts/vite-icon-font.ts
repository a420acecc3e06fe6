import { mkdirSync, writeFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const folder = 'node_modules/.cache'

/**
 * The screen controls carry their icon font inside the style sheet that the first page waits for.
 * As a file of its own it comes when such an icon shows.
 */
export const iconFont = (): Plugin => ({
  name: 'icon-font',
  apply: 'build',
  enforce: 'pre',
  transform: {
    filter: { id: /vant\/es\/icon\/index\.css$/ },
    handler(css) {
      const [, font] = /base64,([\w+/=]+)/.exec(css) ?? []
      if (!font) this.error('The icon font is no longer in the style sheet: this plugin can go.')
      mkdirSync(folder, { recursive: true })
      writeFileSync(`${folder}/vant-icon.woff2`, Buffer.from(font, 'base64'))
      return css.replace(/src:url\(data:[^}]*/, 'src:url(../../../.cache/vant-icon.woff2) format("woff2")')
    },
  },
})
