import { execFileSync, spawnSync } from 'node:child_process'

const say = (command: string, ...words: string[]) => spawnSync(command, words, { encoding: 'utf8' }).stdout ?? ''
const isRoot = process.getuid?.() === 0

/** How to launch the browser of this machine. Root on Debian gets it, and a Chinese font, when they are missing. */
export function getChromium() {
  const find = () =>
    process.env.CHROMIUM || say('which', 'chromium', 'chromium-browser', 'google-chrome').split('\n')[0]
  const hasFont = process.platform !== 'linux' || say('fc-list', ':lang=zh') !== ''
  const missing = [...(find() ? [] : ['chromium']), ...(hasFont ? [] : ['fonts-noto-cjk'])]

  if (missing.length && isRoot && say('which', 'apt-get')) {
    console.log(`Getting ${missing.join(' and ')} …`)
    const apt = (...words: string[]) =>
      execFileSync('apt-get', ['-qq', ...words], { stdio: ['ignore', 'ignore', 'inherit'] })
    apt('update')
    apt('install', '--yes', '--no-install-recommends', ...missing)
  }
  if (!find()) throw new Error(`No browser: "sudo apt-get install ${missing.join(' ')}", or name one in CHROMIUM.`)
  return { executablePath: find(), chromiumSandbox: !isRoot }
}
