import { createApp } from 'vue'
import '@/ui/theme/index.css'
import { firstPageFilled, firstPageReady, launch } from '@/core/app/app'
import { showFailure } from '@/core/api/failures'
import { routes } from '@/core/routes'
import { toast } from '@/platform/dialogs'
import { tryLater } from '@/platform/http'
import { startAnewIfReleased } from '@/platform/installer'
import { followPages, usePageSource, useRoutes } from '@/platform/pages'
import { followPictures } from '@/platform/pictures'
import { canStore } from '@/platform/site-data'
import { storageReady } from '@/platform/storage'
import { noteTextZoom } from '@/platform/system'
import App from './App.vue'

/** Where the app starts: these come with it. */
const firstPages = import.meta.glob<object>(['./pages/index/index.vue', './pages/new-login/phoneLogin.vue'], {
  eager: true,
  import: 'default',
})
/** With them comes how nearly each of them asks for what it shows. */
const otherPages = async () => (await Promise.all([import('./page-files'), import('@/core/api/v1-table')]))[0]

useRoutes(routes)
usePageSource({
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

/** Many files may be missing at once. */
let released: Promise<void> | undefined

/** What failed to load a file of the app. The user has been told, and whoever needs the file asks again. */
const told = new WeakSet<Error>()
addEventListener('vite:preloadError', async ({ payload }) => {
  told.add(payload)
  await (released ??= startAnewIfReleased().finally(() => (released = undefined)))
  toast('网络连接失败')
})
addEventListener('unhandledrejection', event => {
  if (told.has(event.reason) || showFailure(event.reason)) event.preventDefault()
})

async function start() {
  await storageReady
  launch()
  followPages()
  followPictures()
  noteTextZoom()

  // Drawn once, with the first page in it.
  await firstPageReady()
  app.mount('#app')
  document.getElementById('launch')?.remove()

  if (!canStore) toast('浏览器不允许保存数据：关闭后需要重新登录，未完成的内容也不会保留', { duration: 5000 })

  // What somebody does first is answered first.
  await firstPageFilled()
  void settle()
}

/** A network that goes away meanwhile only puts this off. */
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
// Pages import what stands beside this file: its own script must not wait for them.
void start()
