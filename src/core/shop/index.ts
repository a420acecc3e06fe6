import { watch } from 'vue'
import { session } from '../session'
import { common } from './common'
import { statistics } from './statistics'

/** Keeps what the shop has for whoever is signed in. Pages show it as soon as it comes; nobody waits for it. */
export function keepShop() {
  watch(
    () => session.vuex_token,
    token => {
      statistics.clear()
      if (!token) return
      common.init()
      statistics.get()
    },
    { immediate: true },
  )
}
