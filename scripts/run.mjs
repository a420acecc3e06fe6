// Runs a script, also one in TypeScript: node scripts/run.mjs <file> [arguments].
// It needs nothing but Node, because it gets the packages when they are missing or older than the lock file.
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'

const [major, minor] = process.versions.node.split('.').map(Number)
// Under a Node version that the packages don't support, npm skips some that the build needs. They would still be
// missing after an update of Node.
if (major < 20 || major === 21 || (major === 20 && minor < 19) || (major === 22 && minor < 12))
  stop(`Node 20.19, 22.12 or newer is needed; this is ${process.version}.`)

if (!packagesAreThere()) {
  console.log('Getting the packages …')
  // Uses a shell, because npm is a batch file on Windows.
  const { status } = spawnSync('npm install --no-save --loglevel=error', {
    shell: true,
    stdio: ['ignore', 'ignore', 'inherit'],
  })
  if (status !== 0) stop('The packages could not be had: see above, then try "npm install".')
}

const { register } = await import('tsx/esm/api')
register()
process.argv.splice(1, 1)
await import(pathToFileURL(resolve(process.argv[1])).href)

function packagesAreThere() {
  const installed = 'node_modules/.package-lock.json'
  if (!existsSync(installed)) return false
  const read = file => JSON.parse(readFileSync(file, 'utf8')).packages
  const there = read(installed)
  return Object.entries(read('package-lock.json')).every(
    ([path, { version, optional, peer }]) => !path || optional || peer || there[path]?.version === version,
  )
}

function stop(why) {
  console.error(why)
  process.exit(1)
}
