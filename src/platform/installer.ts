import { version } from '../../package.json'
import { hasArrived } from './app-files'
import { tabStorage } from './site-data'

/** Of the installed app: three numbers. */
export const installedVersion = version

/** The file that the running app began with: each build has another. */
export const startFile = () => document.querySelector('script[type=module][src]')?.getAttribute('src') ?? ''

/**
 * Fetches what another app than the running one begins with, when the servers have one: its start is then quick.
 * Answers by what it can be told from others.
 */
async function fetchNewest() {
  const response = await fetch('/', { cache: 'no-store' })
  const files: string[] = (response.ok && (await response.text()).match(/\/assets\/[^"]+/g)) || []
  const running = startFile()
  if (!files.length || !running || files.includes(running)) return undefined
  const fetched = await Promise.all(files.map(file => fetch(file, { cache: 'no-cache' })))
  await Promise.all(fetched.map(file => file.blob()))
  return fetched.every(hasArrived) ? files[0] : undefined
}

/** Whether the servers have another app by now. */
export const hasNewerApp = async () => !!(await fetchNewest().catch(() => undefined))

/**
 * Puts a downloaded package over the running app. A browser can't do that: there the newest build comes
 * with a reload, so all it can tell is whether there is one.
 */
export async function installPackage(_path: string, _force: boolean) {
  if (!(await fetchNewest())) throw new Error('网页版还没有更新的版本')
}

export const restartApp = () => location.reload()

/**
 * For a script that came by half: the phone has kept it so, and no browser reads a script twice. All that has come is
 * fetched anew, and then the app starts again.
 */
export async function restartWithFreshFiles() {
  const files = performance.getEntriesByType('resource').filter(({ name }) => /\/assets\//.test(name))
  await Promise.allSettled(files.map(async ({ name }) => (await fetch(name, { cache: 'reload' })).blob()))
  restartApp()
}

const TRIED = 'started-anew'

/**
 * For a file of the app that does not come: after a release those of the older app are gone. The newest one then starts
 * in its place, with the pages that are open, and nothing here goes on. Otherwise it was the network.
 */
export async function startAnewIfReleased() {
  const newest = await fetchNewest().catch(() => undefined)
  // Once for each: what is missing there too stays missing.
  if (!newest || tabStorage.getItem(TRIED) === newest) return
  tabStorage.setItem(TRIED, newest)
  restartApp()
  await new Promise(() => {})
}
