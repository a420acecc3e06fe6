import { reactive } from 'vue'
import { ask, choose, toast } from '@/platform/dialogs'
import { removeFile } from '@/platform/files'
import { download as fetchFile } from '@/platform/http'
import { hasNewerApp, installedVersion, installPackage, restartApp } from '@/platform/installer'
import { removeStorage, writeStorage } from '@/platform/storage'
import { openOutside, os } from '@/platform/system'
import { addon } from '../api/addon'
import { shop } from '../api/shop'
import { config } from '../config'
import { inBackground } from '../api/failures'
import { whenUnoccupied } from '../session/when-unoccupied'
import { readStorageAs } from '../api/records'
import { textToMarkup } from '../values/text-to-markup'

interface Release {
  versionCode: number | string
  /** What is new in this release. */
  content: string | null
  /**
   * URL of the package, or of a page that offers it. A path without a host is in the image store. Empty if there is
   * nothing to download.
   */
  iosLink: string
  /** 1 if all users must install this release. */
  enforce: number
}
/** The server that offers a release. Each knows only its own versions. */
type Source = 'shop' | 'main'

/** The newest version that the main server offers. */
interface ServerVersion {
  /** Three numbers, such as "2.4.17". */
  av_version: string
  av_download_url: string
  av_update_log: string
  av_is_force_update: number
}

interface SavedUpdate {
  /** File of the downloaded package. The next two fields tell its version and server. */
  path: string | null
  versionCode?: string
  source?: Source
  /** Whether the package was already installed once. */
  installed?: boolean
  /** Whether the user has turned off the offers of updates. */
  ignore: boolean
}

const UPDATE_KEY = 'fenwshop:update'
const readSaved = (): SavedUpdate => readStorageAs<SavedUpdate>(UPDATE_KEY, { path: null, ignore: false })
const save = (saved: SavedUpdate) => writeStorage(UPDATE_KEY, saved)

const state = reactive({
  /** Whether an update is offered and waits for the user's decision. */
  update: false,
  /** The release that was found. Its `content` is markup here. */
  data: undefined as (Release & { source: Source }) | undefined,
  link: undefined as { url: string; type: 'wgt' | 'url' } | undefined,
  download: {
    path: null as string | null,
    start: false,
    install: false,
    /** In per cent. */
    progress: 0,
    totalBytesWritten: 0,
    totalBytesExpectedToWrite: 0,
  },
})

export const update = {
  state,

  /** Asks the shop's server for a release. If it isn't the running version, offers or downloads it. */
  async update() {
    if (readSaved().ignore) return
    const release = await inBackground(() => shop.release<Release | null>())
    if (!release) return
    if (Number(release.versionCode) === Number(config.versionCode)) await dropPackage('shop')
    else await offerOrDownload(release, 'shop')
  },

  async download() {
    const { link, data, download } = state
    if (!link || !data || download.start) return
    if (link.type === 'url') return void openOutside(link.url)

    const { path, versionCode, installed } = readSaved()
    if (path && versionCode === String(data.versionCode)) {
      state.update = false
      download.path = path
      // The package was downloaded earlier. The user is asked before it is installed, unless the update is mandatory
      // and hasn't been installed yet.
      if ((data.enforce === 1 && !installed) || (await ask(UNFINISHED_QUESTION))) await update.install()
      return
    }
    await dropPackage()
    download.path = await fetchPackage(link.url)
    if (!download.path) return
    save({ path: download.path, versionCode: String(data.versionCode), source: data.source, ignore: false })
    await update.install()
  },

  async install() {
    const { download } = state
    download.install = true
    try {
      await installPackage(download.path ?? '', !state.update)
    } catch (error) {
      return toast(`安装失败：${error instanceof Error ? error.message : error}`, { duration: 8000 })
    } finally {
      download.install = false
    }
    state.update = false
    save({ ...readSaved(), installed: true })
    // The installation takes a while, and the user may have begun a run meanwhile.
    await whenUnoccupied()
    await ask({ title: '升级成功', content: '应用将重启以完成更新', showCancel: false })
    restartApp()
  },

  ignore() {
    save({ path: null, ignore: true })
    state.update = false
  },
}

/**
 * Asks the main server for a newer version than the installed one. With `saysWhenNone`, tells the user if the server
 * offers no version at all.
 */
export async function getServerNo(saysWhenNone = false) {
  const newest = await addon.latest<ServerVersion | null>({ platform: os() })
  if (!newest?.av_download_url) return saysWhenNone ? toast('暂无新版本') : undefined
  if (!isNewer(newest.av_version, installedVersion)) return dropPackage('main')
  const release = {
    versionCode: newest.av_version,
    content: newest.av_update_log ?? '',
    iosLink: newest.av_download_url,
    enforce: newest.av_is_force_update,
  }
  await offerOrDownload(release, 'main')
}

const isNewer = (version: string, than: string) => {
  const [parts, others] = [version, than].map(text => text.split('.').map(Number))
  const first = parts.findIndex((part, at) => part !== others[at])
  return parts[first] > others[first]
}

/** Downloads an update that all users must install, and offers any other. */
async function offerOrDownload(release: Release, source: Source) {
  const url = addressOf(release.iosLink)
  const news = String(release.content ?? '')
  state.data = { ...release, source, content: textToMarkup(news) }
  if (!url) return
  const type = isPackage(url) ? 'wgt' : 'url'
  // Offers only what can be downloaded: servers may announce a version too early, or one that was withdrawn.
  if (type === 'wgt' && !(await hasNewerApp())) return
  state.link = { url, type }

  await whenUnoccupied()
  const content = `发现新版本\n${news}`
  if (release.enforce !== 1) return offer(content)
  // The user is asked before a download page opens, as browsers only open a page after a tap.
  if (type === 'wgt' || (await ask({ content, confirmText: '立即更新', showCancel: false }))) await update.download()
}

async function offer(title: string) {
  // Both servers may announce the same release.
  if (readSaved().ignore || state.update) return
  state.update = true
  const choice = await choose(['立即更新', '不再提醒'], title)
  if (choice === 0) await update.download()
  if (choice === 1) update.ignore()
}

/** Whether this is the address of the running app. The newest version is at the same address. */
const isOwn = ({ origin, pathname }: URL) => origin === location.origin && pathname === location.pathname
const isPackage = (url: string) => url.includes('.wgt') || isOwn(new URL(url))

/**
 * Returns the full address of a link. Packages must be in the image store or at the app's own address, and use https:
 * otherwise returns undefined.
 */
function addressOf(link: string) {
  if (!link) return undefined
  const store = new URL(config.cdnurl, location.href)
  const address = new URL(/^https?:/.test(link) ? link : config.cdnurl + link, store)
  // Corrects the app's own address, which may have been typed without the "s" of https.
  if (address.host === location.host) address.protocol = location.protocol
  const isSafe = address.protocol === 'https:' && (address.origin === store.origin || isOwn(address))
  return isSafe || !isPackage(address.href) ? address.href : undefined
}

const UNFINISHED_QUESTION = {
  title: '更新尚未完成',
  content: '没有完成安装或安装的版本号不是最新！是否要继续安装更新包呢？',
}

async function fetchPackage(url: string) {
  const { download } = state
  download.start = true
  try {
    const { statusCode, tempFilePath } = await fetchFile({
      url,
      onProgress: (progress, totalBytesWritten, totalBytesExpectedToWrite) =>
        Object.assign(download, { progress, totalBytesWritten, totalBytesExpectedToWrite }),
    })
    if (statusCode === 200) return tempFilePath
    await removeFile(tempFilePath)
    toast(`有更新，但更新文件异常：${url}`, { duration: 5000 })
    return null
  } finally {
    download.start = false
  }
}

/** Deletes the downloaded package. With `of`, deletes it only if it came from that server. */
async function dropPackage(of?: Source) {
  const { path, source = 'shop' } = readSaved()
  if (!path || (of && of !== source)) return
  await removeFile(path)
  removeStorage(UPDATE_KEY)
}
