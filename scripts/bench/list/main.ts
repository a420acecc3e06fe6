import { createApp } from 'vue'
import '@/ui/theme/index.css'
import { PageStack, relaunch, setPageSource, setRoutes } from '@/platform/pages'
import BigGrid from './BigGrid.vue'
import LongList from './LongList.vue'

/** Shows only a long list or, with `?grid` in the address, a large table of courts and their free hours. */
const view = location.search === '?grid' ? BigGrid : LongList
setRoutes([{ path: 'list', style: { ownBar: true } }])
setPageSource({ load: async () => view })
relaunch('/list')
createApp(PageStack).mount('#app')
