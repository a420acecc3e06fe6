import { watch } from 'vue'
import { session } from '../session/session'
import { common } from './common'
import { statistics } from './statistics'

/**
 * Loads the shop's settings and counts after each sign-in, and clears the counts at a sign-out. Pages show them as soon
 * as they are loaded; none waits for them.
 */
export function syncShop() {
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
