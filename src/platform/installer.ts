import { version } from '../../package.json'
import { isRequestedFile } from './app-files'
import { tabStorage } from './site-data'

/** Version of the installed app: three numbers. */
export const installedVersion = version

/** Path of the script that started the running app. It is different for each build. */
export const startScriptPath = () => document.querySelector('script[type=module][src]')?.getAttribute('src') ?? ''

/**
 * If the servers have another build of the app, loads the first files of that build, so that it starts quickly. Returns
 * false if there is no other build, or if files of it are missing.
 */
async function fetchNewest() {
  const response = await fetch('/', { cache: 'no-store' })
  const files: string[] = (response.ok && (await response.text()).match(/\/assets\/[^"]+/g)) || []
  const running = startScriptPath()
  if (!files.length || !running || files.includes(running)) return false
  const fetched = await Promise.all(files.map(file => fetch(file, { cache: 'no-cache' })))
  await Promise.all(fetched.map(file => file.blob()))
  return fetched.every(isRequestedFile)
}

const RESTARTED_AT_KEY = 'started-anew'
const RESTART_PAUSE_MS = 60_000

export function restartApp() {
  tabStorage.setItem(RESTARTED_AT_KEY, String(Date.now()))
  location.reload()
}

/**
 * Whether a restart may start a newer build of the app. Returns false for a minute after a restart: on a weak network,
 * the older build may have started again, and would do so after the next restart, too.
 */
export async function hasNewerApp() {
  if (Date.now() - Number(tabStorage.getItem(RESTARTED_AT_KEY)) < RESTART_PAUSE_MS) return false
  return fetchNewest().catch(() => false)
}

/**
 * Throws an error if there is no newer build. Otherwise, nothing is left to install: a browser gets the new build by a
 * reload.
 */
export async function installPackage(_path: string, _force: boolean) {
  if (!(await fetchNewest())) throw new Error('网页版还没有更新的版本')
}

/**
 * Loads the app's files again, past the browser's cache, and restarts the app. Call this if a script has arrived
 * incomplete: the browser has cached the incomplete script, and wouldn't load it a second time.
 */
export async function restartWithFreshFiles() {
  const files = performance.getEntriesByType('resource').filter(({ name }) => /\/assets\//.test(name))
  await Promise.allSettled(files.map(async ({ name }) => (await fetch(name, { cache: 'reload' })).blob()))
  restartApp()
}

/**
 * Call this if a file of the app can't be loaded: after a release, the files of the older build are gone. If there is a
 * new build, this restarts the app with the same pages open, and never resolves. Otherwise, it resolves: a restart
 * wouldn't help.
 */
export async function restartIfNewBuild() {
  if (!(await hasNewerApp())) return
  restartApp()
  await new Promise(() => {})
}
