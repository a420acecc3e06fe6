import { spawnSync } from 'node:child_process'
import { chineseFont, install, outputOf } from './machine'

/**
 * Returns the packages that this machine still needs to run tests in WebKit, the engine of every browser on an iPhone.
 */
const missingTools = () => [
  ...(outputOf('which', 'WebKitWebDriver') ? [] : ['webkit2gtk-driver']),
  ...(outputOf('which', 'Xvfb') ? [] : ['xvfb']),
]
const missing = [...missingTools(), ...chineseFont()]
install(missing)
if (missingTools().length) throw new Error(`No WebKit: "sudo apt-get install ${missing.join(' ')}"`)

const { status } = spawnSync('npx', ['vitest', 'run', '--project=webkit', ...process.argv.slice(2)], {
  stdio: 'inherit',
})
process.exitCode = status ?? 1
