import { execFileSync } from 'node:child_process'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** Builds the app with these settings and answers the folder that it lies in. */
export function buildApp(settings: Record<string, string> = {}) {
  const dist = mkdtempSync(join(tmpdir(), 'roads-'))
  execFileSync('npx', ['vite', 'build', '--outDir', dist, '--logLevel', 'error'], {
    env: { ...process.env, ...settings, NODE_ENV: 'production' },
    stdio: 'inherit',
  })
  return dist
}
