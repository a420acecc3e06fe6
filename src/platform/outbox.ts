const MANY = 60

/**
 * Sends what was measured one by one, in the order in which it happened. What the network doesn't take stays in the
 * caller's list and goes with the next; while many wait, the latest and one every five seconds are enough to tell
 * the way.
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
      const [before, last] = waiting.slice(-2)
      if (waiting.length > MANY && last.time - before.time < 5) waiting.pop()
      waiting.push(item)
      void settle()
    },
  }
}
