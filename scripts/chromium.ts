import { chineseFont, install, isRoot, say } from './machine'

/** How to launch the browser of this machine. It is got when it is missing, and a Chinese font too. */
export function getChromium() {
  const find = () =>
    process.env.CHROMIUM ||
    say('which', 'chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome').split('\n')[0]
  const missing = [...(find() ? [] : ['chromium-headless-shell']), ...chineseFont()]
  install(missing)
  if (!find()) throw new Error(`No browser: "sudo apt-get install ${missing.join(' ')}", or name one in CHROMIUM.`)
  return { executablePath: find(), chromiumSandbox: !isRoot }
}
