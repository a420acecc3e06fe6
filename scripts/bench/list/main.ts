import { createApp } from 'vue'
import '@/ui/theme/index.css'
import { PageStack, relaunch, usePageSource, useRoutes } from '@/platform/pages'
import LongList from './LongList.vue'

/** The app's own list in one of its pages, and nothing else. */
useRoutes([{ path: 'list', style: { ownBar: true } }])
usePageSource({ load: async () => LongList, missing: LongList })
relaunch('/list')
createApp(PageStack).mount('#app')
