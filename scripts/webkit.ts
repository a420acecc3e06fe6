import { spawnSync } from 'node:child_process'
import { chineseFont, install, say } from './machine'

/** A few roads through the engine that every browser on an iPhone has. */
const lacks = () => [
  ...(say('which', 'WebKitWebDriver') ? [] : ['webkit2gtk-driver']),
  ...(say('which', 'Xvfb') ? [] : ['xvfb']),
]
const missing = [...lacks(), ...chineseFont()]
install(missing)
if (lacks().length) throw new Error(`No WebKit: "sudo apt-get install ${missing.join(' ')}"`)

const { status } = spawnSync('npx', ['vitest', 'run', '--project=webkit', ...process.argv.slice(2)], {
  stdio: 'inherit',
})
process.exitCode = status ?? 1
