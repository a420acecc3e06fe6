import { mkdirSync, writeFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const folder = 'node_modules/.cache'

/**
 * Moves the icon font of the screen controls into a file of its own, which only loads when such an icon is shown.
 * Without this, the font would be part of the style sheet for which the first page waits.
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
