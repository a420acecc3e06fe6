import { version } from '../../package.json'

/** Of the installed app: three numbers. */
export const installedVersion = version

/**
 * Puts a downloaded package over the running app. A browser can't do that: there the newest build comes
 * with a reload, so all it can tell is whether there is one.
 */
export async function installPackage(_path: string, _force: boolean) {
  const page = await (await fetch(location.pathname, { cache: 'no-store' })).text()
  const running = document.querySelector<HTMLScriptElement>('script[type=module][src]')?.getAttribute('src')
  if (!running || page.includes(running)) throw new Error('网页版还没有更新的版本')
}

export const restartApp = () => location.reload()
