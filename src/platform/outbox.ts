/**
 * Sends what was measured one by one, in the order in which it happened. What the network doesn't take stays in the
 * caller's list and goes with the next; while many wait, one every five seconds is enough to tell the way.
 */
export function createOutbox<Item extends { time: number }>(waiting: Item[], send: (item: Item) => Promise<unknown>) {
  let sending: Promise<boolean> | undefined

  async function sendAll() {
    while (waiting.length) {
      try {
        await send(waiting[0])
      } catch {
        return false
      }
      waiting.shift()
    }
    return true
  }

  /** Answers whether everything has arrived. */
  const settle = () => (sending ??= sendAll().finally(() => (sending = undefined)))

  return {
    settle,
    add(item: Item) {
      if (waiting.length > 5 && item.time - waiting.at(-1)!.time < 5) return
      waiting.push(item)
      void settle()
    },
  }
}
