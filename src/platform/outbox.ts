const MANY = 60

/**
 * Sends what was measured one by one, in the order in which it happened. What the network doesn't take stays in the
 * caller's list and goes with the next; while many wait, the latest and one every five seconds are enough to tell
 * the way. One that fails although the next one arrives would stop all others for good: it is let go, like one that the
 * servers don't want, which `send` answers with false. What it is to them, such as the beginning of a workout, the next one
 * is in its place: they would add it to the one before.
 */
export function createOutbox<Item extends { time: number; type?: string }>(
  waiting: Item[],
  send: (item: Item) => Promise<unknown>,
) {
  let sending: Promise<boolean> | undefined

  /** What the latest one was to the servers, if they did not want it. */
  let unwanted: string | undefined

  const arrives = (item: Item) => {
    const { type } = unwanted ? { type: unwanted } : item
    return send(type ? { ...item, type } : item).then(
      isWanted => {
        unwanted = isWanted === false ? type : undefined
        return true
      },
      () => false,
    )
  }

  async function sendAll() {
    while (waiting.length) {
      const [first, second] = waiting
      if (await arrives(first)) waiting.shift()
      else if (second && (await arrives(first.type ? { ...second, type: first.type } : second))) {
        // The network is there after all: it gets one more try.
        await arrives(first)
        waiting.splice(0, 2)
      } else return false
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
