import { execFileSync } from 'node:child_process'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'

/**
 * Builds the app with these settings, and returns the folder that it is in. Without `VITE_APP_URL`, it runs with the
 * mock server.
 */
export function buildApp(settings: Record<string, string> = {}) {
  const dist = mkdtempSync(join(tmpdir(), 'quenlo-e2e-'))
  build(['--outDir', dist, ...(settings.VITE_APP_URL ? [] : ['--mode', 'trial'])], settings)
  return dist
}

/** Builds the mock server, and returns the file that starts it. */
export function buildServers() {
  build(['--config', 'server/vite.config.ts'])
  return resolve('node_modules/.vite/servers/main.js')
}

/** Runs Vite without its lock, as several test files may build at the same time. */
const build = (options: string[], settings: Record<string, string> = {}) =>
  execFileSync(
    process.execPath,
    ['node_modules/vite/bin/vite.js', 'build', ...options, '--logLevel', 'error', '--bypass-lock'],
    {
      env: { ...process.env, ...settings, NODE_ENV: 'production' },
      stdio: 'inherit',
    },
  )
