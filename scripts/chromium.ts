import { existsSync } from 'node:fs'
import { chineseFont, install, isRoot, say } from './machine'

/** Where Windows has its own browser, and where Chrome lies there and on a Mac. */
const PLACES = [
  'C:/Program Files/Google/Chrome/Application/chrome.exe',
  'C:/Program Files (x86)/Microsoft/Edge/Application/msedge.exe',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
]

/** How to launch the browser of this machine. It is got when it is missing, and a Chinese font too. */
export function getChromium() {
  const find = () =>
    process.env.CHROMIUM ||
    say('which', 'chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome').split('\n')[0] ||
    PLACES.find(place => existsSync(place))
  const missing = [...(find() ? [] : ['chromium-headless-shell']), ...chineseFont()]
  install(missing)
  if (!find()) throw new Error(`No browser: "sudo apt-get install ${missing.join(' ')}", or name one in CHROMIUM.`)
  return { executablePath: find(), chromiumSandbox: !isRoot }
}
