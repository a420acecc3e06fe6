import { cart } from './cart'
import { common } from './common'
import { statistics } from './statistics'

/** What the shop has for whoever is signed in. Pages show it as soon as it comes; nobody waits for it. */
export function fetchShop() {
  common.init()
  cart.get()
  statistics.get()
}
