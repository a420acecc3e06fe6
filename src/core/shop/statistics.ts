import { reactive } from 'vue'
import { shop } from '../api/shop'
import { inBackground } from '../failures'

const state = reactive({
  order: { pay: 0, delive: 0, receiving: 0, evaluate: 0, customer: 0 },
  dynamic: { coupon: 0, concern: 0, collection: 0, footprint: 0, accountbank: 0 },
  notice: { notice: 0, order: 0, chat: 0 },
})

/** The counts behind the shop's badges. */
export const statistics = {
  state,
  get() {
    inBackground(async () => Object.assign(state, await shop.counts<typeof state>()))
  },
}
