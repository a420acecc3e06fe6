import { createApp } from 'vue'
import '@/ui/theme/index.css'
import { whenFirstPageHasData, whenFirstPageReady, launch } from '@/core/app/app'
import { showFailure } from '@/core/api/failures'
import { routes } from '@/core/routes'
import { toast } from '@/platform/dialogs'
import { tryLater } from '@/platform/http'
import { restartIfNewBuild } from '@/platform/installer'
import { syncHistoryWithPages, setPageSource, setRoutes } from '@/platform/pages'
import { reloadFailedPictures } from '@/platform/pictures'
import { canStore } from '@/platform/site-data'
import { storageReady } from '@/platform/storage'
import { noteTextZoom } from '@/platform/system'
import App from './App.vue'

/** The pages on which most users start. They are bundled with this script, so that they show at once. */
const firstPages = import.meta.glob<object>(['./pages/index/index.vue', './pages/new-login/phoneLogin.vue'], {
  eager: true,
  import: 'default',
})
/** Loads the table of all other pages, and the table of `v1` endpoints, which many of them use. */
const otherPages = async () => (await Promise.all([import('./page-files'), import('@/core/api/v1-table')]))[0]

setRoutes(routes)
setPageSource({
  async load(path) {
    const name = `./${path}.vue`
    if (firstPages[name]) return firstPages[name]
    try {
      return (await (await otherPages()).pageFiles[name]!()).default
    } catch (failure) {
      await released
      throw failure
    }
  },
})

const app = createApp(App)
app.config.errorHandler = error => {
  if (!showFailure(error)) console.error(error)
}

/** The running check for a new release. Many files may fail to load at once, but one check is enough. */
let released: Promise<void> | undefined

/** Errors from app files that failed to load. The listener below shows a message for them, so they need no other. */
const told = new WeakSet<Error>()
addEventListener('vite:preloadError', async ({ payload }) => {
  told.add(payload)
  await (released ??= restartIfNewBuild().finally(() => (released = undefined)))
  toast('网络连接失败')
})
addEventListener('unhandledrejection', event => {
  if (told.has(event.reason) || showFailure(event.reason)) event.preventDefault()
})

async function start() {
  await storageReady
  launch()
  syncHistoryWithPages()
  reloadFailedPictures()
  noteTextZoom()

  // Mounted only now, so that the app is drawn once, with the first page in it.
  await whenFirstPageReady()
  app.mount('#app')
  document.getElementById('launch')?.remove()

  if (!canStore) toast('浏览器不允许保存数据：关闭后需要重新登录，未完成的内容也不会保留', { duration: 5000 })

  // The background tasks send requests, too. They wait until the first page has loaded its data.
  await whenFirstPageHasData()
  void settle()
}

/** Loads and starts everything that the first page doesn't need. If the network fails, tries again later. */
async function settle() {
  try {
    await import('@/platform/pages/second-tap')
    await otherPages()
    const { startBackgroundTasks } = await import('@/core/app/background-tasks')
    await startBackgroundTasks()
  } catch {
    tryLater(settle)
  }
}
// Without `await`: pages import modules that are bundled with this script, and would wait for it to end.
void start()
