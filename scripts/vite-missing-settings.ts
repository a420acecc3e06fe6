import type { Plugin } from 'vite'

/** Each is described in `.env.example`. */
const NEEDED = [
  'VITE_AI_APP_ID',
  'VITE_AI_KEY',
  'VITE_OSS_ENDPOINT',
  'VITE_MAP_TILES',
  'VITE_REGEO_URL',
  'VITE_PLACE_TIPS_URL',
  'VITE_DRIVING_ROUTE_URL',
  'VITE_MAP_KEY',
]

/** The local stand-in does without these. With real servers, maps would stay blank and photos go nowhere, without a word. */
export function missingSettings(): Plugin {
  let warn = () => {}
  return {
    name: 'missing-settings',
    apply: 'build',
    configResolved({ env, logger }) {
      const missing = NEEDED.filter(name => !env[name])
      if (env.VITE_APP_URL && missing.length)
        warn = () => logger.warn(`\nReal servers also need these settings: ${missing.join(', ')}`)
    },
    // Last, where it is read.
    closeBundle: () => warn(),
  }
}
