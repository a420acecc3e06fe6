import { execFileSync } from 'node:child_process'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'

/** Builds the app with these settings, to be tried, and answers the folder that it lies in. */
export function buildApp(settings: Record<string, string> = {}) {
  const dist = mkdtempSync(join(tmpdir(), 'roads-'))
  build(['--outDir', dist, ...(settings.VITE_APP_URL ? [] : ['--mode', 'trial'])], settings)
  return dist
}

/** Answers the file that starts them. */
export function buildServers() {
  build(['--config', 'server/vite.config.ts'])
  return resolve('node_modules/.vite/servers/main.js')
}

/** Files of roads may build at the same time, each for itself. */
const build = (options: string[], settings: Record<string, string> = {}) =>
  execFileSync(
    process.execPath,
    ['node_modules/vite/bin/vite.js', 'build', ...options, '--logLevel', 'error', '--bypass-lock'],
    {
      env: { ...process.env, ...settings, NODE_ENV: 'production' },
      stdio: 'inherit',
    },
  )
