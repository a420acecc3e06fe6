import type { Plugin } from 'vite'

/** The settings that a release needs. `.env.example` describes them. */
const NEEDED = [
  'VITE_APP_URL',
  'VITE_AI_APP_ID',
  'VITE_AI_KEY',
  'VITE_OSS_ENDPOINT',
  'VITE_MAP_TILES',
  'VITE_REGEO_URL',
  'VITE_PLACE_TIPS_URL',
  'VITE_DRIVING_ROUTE_URL',
  'VITE_MAP_KEY',
]

/**
 * Warns if a release lacks settings. With real servers, maps would stay blank and photos would be lost without a
 * message. A build for the mock server (`--mode trial`) doesn't need them.
 */
export function missingSettings(): Plugin {
  let warn = () => {}
  return {
    name: 'missing-settings',
    apply: 'build',
    configResolved({ env, logger, mode }) {
      const missing = NEEDED.filter(name => !env[name])
      // Without https, the app would never get past its launch screen.
      if (env.VITE_APP_URL && !/^https:\/\//.test(env.VITE_APP_URL)) missing.unshift('VITE_APP_URL with https://')
      if (mode === 'production' && missing.length)
        warn = () => logger.warn(`\nReal servers also need these settings: ${missing.join(', ')}`)
    },
    // Prints the warning at the end of the build, so that it isn't overlooked.
    closeBundle: () => warn(),
  }
}
