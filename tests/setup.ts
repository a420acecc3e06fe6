import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { getChromium } from '../scripts/chromium'

/** Builds the app that the roads walk through, unless DIST names one. */
export default function setup() {
  process.env.CHROMIUM = getChromium().executablePath
  if (process.env.DIST) return

  const dist = mkdtempSync(join(tmpdir(), 'roads-'))
  execFileSync('npx', ['vite', 'build', '--outDir', dist, '--logLevel', 'error'], {
    env: { ...process.env, NODE_ENV: 'production' },
    stdio: 'inherit',
  })
  process.env.DIST = dist
  return () => rmSync(dist, { recursive: true })
}
