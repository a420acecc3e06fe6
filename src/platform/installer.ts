import { version } from '../../package.json'
import { isRequestedFile } from './app-files'
import { tabStorage } from './site-data'

/** Version of the installed app: three numbers. */
export const installedVersion = version

/** Path of the script that started the running app. It is different for each build. */
export const startScriptPath = () => document.querySelector('script[type=module][src]')?.getAttribute('src') ?? ''

/**
 * If the servers have another build of the app, loads the first files of that build, so that it starts quickly. Returns
 * the path of one of these files, which identifies the build. Returns undefined if there is no other build, or if files
 * of it are missing.
 */
async function fetchNewest() {
  const response = await fetch('/', { cache: 'no-store' })
  const files: string[] = (response.ok && (await response.text()).match(/\/assets\/[^"]+/g)) || []
  const running = startScriptPath()
  if (!files.length || !running || files.includes(running)) return undefined
  const fetched = await Promise.all(files.map(file => fetch(file, { cache: 'no-cache' })))
  await Promise.all(fetched.map(file => file.blob()))
  return fetched.every(isRequestedFile) ? files[0] : undefined
}

/** Whether the servers have another build of the app. */
export const hasNewerApp = async () => !!(await fetchNewest().catch(() => undefined))

/**
 * Throws an error if there is no newer build. Otherwise, nothing is left to install: a browser gets the new build by a
 * reload.
 */
export async function installPackage(_path: string, _force: boolean) {
  if (!(await fetchNewest())) throw new Error('网页版还没有更新的版本')
}

export const restartApp = () => location.reload()

/**
 * Loads the app's files again, past the browser's cache, and restarts the app. Call this if a script has arrived
 * incomplete: the browser has cached the incomplete script, and wouldn't load it a second time.
 */
export async function restartWithFreshFiles() {
  const files = performance.getEntriesByType('resource').filter(({ name }) => /\/assets\//.test(name))
  await Promise.allSettled(files.map(async ({ name }) => (await fetch(name, { cache: 'reload' })).blob()))
  restartApp()
}

const RESTARTED_FOR_KEY = 'started-anew'

/**
 * Call this if a file of the app can't be loaded: after a release, the files of the older build are gone. If there is a
 * new build, this restarts the app with the same pages open, and never resolves. Otherwise, it resolves: a restart
 * wouldn't help.
 */
export async function restartIfNewBuild() {
  const newest = await fetchNewest().catch(() => undefined)
  // Restarts only once for each build: if the new build lacks the file, too, another restart won't help.
  if (!newest || tabStorage.getItem(RESTARTED_FOR_KEY) === newest) return
  tabStorage.setItem(RESTARTED_FOR_KEY, newest)
  restartApp()
  await new Promise(() => {})
}
