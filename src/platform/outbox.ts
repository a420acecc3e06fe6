const KEEP_ALL_UP_TO = 60

/**
 * Sends measured items, such as the positions of a run, one by one and in order. What can't be sent stays in the caller's
 * list `waiting`, and is sent with the next item. While many wait, only the latest and one every five seconds are kept:
 * that is enough to show the way.
 *
 * An item that fails although the next one arrives is dropped, as it would hold up all others for good. An item that the
 * servers refuse is dropped, too: `send` then returns false. The next item takes over the `type` of a dropped one: the
 * `type` of a run's first position tells the servers to begin a new run.
 */
export function createOutbox<Item extends { time: number; type?: string }>(
  waiting: Item[],
  send: (item: Item) => Promise<unknown>,
) {
  let sending: Promise<boolean> | undefined

  /**
   * The `type` of the latest item, if the servers have refused that item. The next item is then sent with this `type`.
   */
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
        // As the second item has arrived, the network works: the first one gets one more try.
        await arrives(first)
        waiting.splice(0, 2)
      } else return false
    }
    return true
  }

  /** Sends all waiting items. Returns whether all of them have arrived. */
  const settle = () => (sending ??= sendAll().finally(() => (sending = undefined)))

  return {
    settle,
    add(item: Item) {
      const [before, last] = waiting.slice(-2)
      if (waiting.length > KEEP_ALL_UP_TO && last.time - before.time < 5) waiting.pop()
      waiting.push(item)
      void settle()
    },
  }
}
