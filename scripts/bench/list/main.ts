import { createApp } from 'vue'
import '@/ui/theme/index.css'
import { PageStack, relaunch, usePageSource, useRoutes } from '@/platform/pages'
import BigGrid from './BigGrid.vue'
import LongList from './LongList.vue'

/** A page with nothing but the app's list or, with `?grid`, its grid of slots. */
const view = location.search === '?grid' ? BigGrid : LongList
useRoutes([{ path: 'list', style: { ownBar: true } }])
usePageSource({ load: async () => view })
relaunch('/list')
createApp(PageStack).mount('#app')
