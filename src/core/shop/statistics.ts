import { reactive, ref, watch } from 'vue'
import { shop } from '../api/shop'
import { chat } from '../chat/chat'
import { inBackground } from '../api/failures'
import { isRecord } from '../api/records'

const noCounts = () => ({
  order: { pay: 0, delive: 0, receiving: 0, evaluate: 0, customer: 0 },
  dynamic: { coupon: 0, concern: 0, collection: 0, footprint: 0, accountbank: 0 },
  notice: { notice: 0, order: 0, chat: 0 },
})
type Counts = ReturnType<typeof noCounts>
type Group = keyof Counts

const state = reactive(noCounts())
/** Whether the numbers for the shop's badges have been loaded. */
const isKnown = ref(false)

/** Takes the number of unread messages from the chats once they are loaded: that number is more up to date. */
const updateUnreadCount = () => Object.assign(state.notice, { chat: chat.unread() ?? state.notice.chat })
watch(chat.unread, updateUnreadCount)

/** The counts behind the shop's badges. */
export const statistics = {
  state,
  isKnown: () => isKnown.value,
  /** Loads the numbers for the shop's badges into `state`. */
  get() {
    void inBackground(async () => statistics.edit(await shop.counts()))
  },
  /** Copies the numbers for the shop's badges from the servers' reply into `state`. */
  edit(counts: unknown) {
    if (!isRecord(counts)) return
    isKnown.value = true
    for (const [group, known] of Object.entries(state)) {
      const given = counts[group]
      if (!isRecord(given)) continue
      for (const name of Object.keys(known))
        if (name in given) Object.assign(known, { [name]: Number(given[name]) || 0 })
    }
    updateUnreadCount()
  },
  /** Changes some numbers on the shop's badges until they are loaded again: `add('order', { pay: -1, delive: 1 })`. */
  add<Name extends Group>(group: Name, changes: Partial<Counts[Name]>) {
    const counts: Partial<Record<string, number>> = state[group]
    for (const [name, change] of Object.entries<number>(changes as Record<string, number>))
      counts[name] = (counts[name] ?? 0) + change
  },
  /** Sets the numbers for all the shop's badges to 0. Their groups stay the same objects, as pages refer to them. */
  clear() {
    isKnown.value = false
    const { order, dynamic, notice } = noCounts()
    Object.assign(state.order, order)
    Object.assign(state.dynamic, dynamic)
    Object.assign(state.notice, notice)
  },
}
