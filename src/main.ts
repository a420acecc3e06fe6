import { createApp, defineAsyncComponent } from 'vue'
import '@/ui/theme/index.css'
import { firstPageDrawn, launch, settleIn } from '@/core/app'
import { isQuiet } from '@/core/reply'
import { routes } from '@/core/routes'
import { followPages, usePageSource, useRoutes } from '@/platform/pages'
import { storageReady } from '@/platform/storage'
import App from './App.vue'

const firstPages = import.meta.glob<{ default: object }>([
  './pages/index/index.vue',
  './pages/new-login/phoneLogin.vue',
])
const otherPages = () => import('./page-files')

useRoutes(routes)
usePageSource({
  async load(path) {
    const name = `./${path}.vue`
    const fetchFile = firstPages[name] ?? (await otherPages()).pageFiles[name]
    return (await fetchFile?.())?.default
  },
  missing: defineAsyncComponent(() => import('./NotBuilt.vue')),
})

const app = createApp(App)
app.config.errorHandler = error => {
  if (!isQuiet(error)) console.error(error)
}
addEventListener('unhandledrejection', event => {
  if (isQuiet(event.reason)) event.preventDefault()
})

async function start() {
  await storageReady
  launch()
  followPages()
  app.mount('#app')

  await firstPageDrawn()
  document.getElementById('launch')?.remove()
  void otherPages()
  void settleIn()
}
// Pages import what stands beside this file: its own script must not wait for them.
void start()
