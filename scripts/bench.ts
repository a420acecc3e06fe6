import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { startServer } from '../tests/server'
import { buildBaselinePage, firstPageOf } from './bench/alone/build'
import { closeCamera } from './bench/camera'
import { figures } from './bench/figures'
import { median, closeBrowser } from './bench/phone'

/** Measures the speed of the app, and compares each figure with its limit. New figures go into bench/figures.ts. */

const RUNS_PER_FIGURE = 7

const folder = mkdtempSync(join(tmpdir(), 'quenlo-bench-'))
process.on('exit', () => rmSync(folder, { recursive: true }))

const build = (name: string, ...options: string[]) => {
  const dist = join(folder, name)
  execFileSync(
    process.execPath,
    ['node_modules/vite/bin/vite.js', 'build', '--mode', 'trial', ...options, '--outDir', dist, '--logLevel', 'error'],
    {
      stdio: 'inherit',
    },
  )
  return dist
}
const dist = build('app', '--manifest')
const servers = await Promise.all(
  [dist, build('list', 'scripts/bench/list', '--config', resolve('vite.config.ts'))].map(built => startServer(built)),
)
const [app, list] = servers.map(server => server.address)
const firstPage = await buildBaselinePage(app, dist, await firstPageOf(app))

for (const { name, limit, unit, measure } of figures) {
  const runs: number[] = []
  while (runs.length < RUNS_PER_FIGURE) runs.push(await measure({ app, dist, firstPage, list }))
  const figure = median(runs)
  const sign = figure <= limit ? '✓' : '✗'
  console.log(`${sign} ${name.padEnd(50)} ${figure.toFixed(2).padStart(8)} of ${limit} ${unit}`)
  if (figure > limit) process.exitCode = 1
}

await Promise.all([closeBrowser(), closeCamera(), ...servers.map(server => server.stop())])
