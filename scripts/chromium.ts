import { existsSync } from 'node:fs'
import { chineseFont, install, isRoot, outputOf } from './machine'

/** Chrome and Edge on Windows, and Chrome on a Mac. */
const BROWSER_PATHS = [
  'C:/Program Files/Google/Chrome/Application/chrome.exe',
  'C:/Program Files (x86)/Microsoft/Edge/Application/msedge.exe',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
]

/**
 * Returns how to launch this machine's browser. If the browser or a Chinese font is missing, tries to install it first.
 */
export function getChromium() {
  const find = () =>
    process.env.CHROMIUM ||
    outputOf('which', 'chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome').split('\n')[0] ||
    BROWSER_PATHS.find(place => existsSync(place))
  const missing = [...(find() ? [] : ['chromium-headless-shell']), ...chineseFont()]
  install(missing)
  if (!find()) throw new Error(`No browser: "sudo apt-get install ${missing.join(' ')}", or name one in CHROMIUM.`)
  return { executablePath: find(), chromiumSandbox: !isRoot }
}
