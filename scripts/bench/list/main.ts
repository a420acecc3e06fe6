import { createApp } from 'vue'
import '@/ui/theme/index.css'
import { PageStack, relaunch, usePageSource, useRoutes } from '@/platform/pages'
import BigGrid from './BigGrid.vue'
import LongList from './LongList.vue'

/** The app's own list in one of its pages, and nothing else; or its grid of fields. */
const view = location.search === '?grid' ? BigGrid : LongList
useRoutes([{ path: 'list', style: { ownBar: true } }])
usePageSource({ load: async () => view })
relaunch('/list')
createApp(PageStack).mount('#app')
