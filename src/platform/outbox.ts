const MANY = 60

/**
 * Sends what was measured, such as the positions of a run, one by one and in the order in which it happened. What the
 * network doesn't take stays in the caller's list and goes with the next. While many wait, the latest and one every five
 * seconds are enough to tell the way.
 *
 * A position that fails although the next one arrives would hold up all others for good: it is let go. So is one that the
 * servers don't want, which `send` answers with false. The next one takes over its `type`: if the first position, which
 * says that a new run begins, were lost without that, the servers would add this run to the one before.
 */
export function createOutbox<Item extends { time: number; type?: string }>(
  waiting: Item[],
  send: (item: Item) => Promise<unknown>,
) {
  let sending: Promise<boolean> | undefined

  /** The `type` of the latest one, if the servers did not want it. */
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
