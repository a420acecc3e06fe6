import { createApp } from 'vue'
import '@/ui/theme/index.css'
import App from './App.vue'
import { routes } from '@/core/routes'
import { followPages, relaunch, returnAfterReload, usePageSource, useRoutes } from '@/platform/pages'
import NotBuilt from './NotBuilt.vue'

const files = import.meta.glob<{ default: object }>(['./{pages,ui-kit}/**/*.vue', '!**/parts/**'])

useRoutes(routes)
usePageSource({
  load: path => files[`./${path}.vue`]?.().then(file => file.default),
  missing: NotBuilt,
})
if (!returnAfterReload()) relaunch('/pages/index/index')
followPages()
createApp(App).mount('#app')
