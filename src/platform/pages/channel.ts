import { createEvents, type Listener } from '../events'

/**
 * Connects a page with the one that opened it. What the opener sends early is delivered when the page begins to listen.
 */
export interface Channel {
  /** What the opener has sent so far. It is restored with the page after a reload. */
  readonly told: [string, unknown][]
  /** The page that opened the other one sends events with `tell`, and receives them with `hear`. */
  tell(name: string, value: unknown): void
  hear(name: string, listener: Listener): void
  /** The opened page sends events with `answer`, and receives them with `listen`. */
  answer(name: string, value: unknown): void
  listen(name: string, listener: Listener): void
}

export function createChannel(told: [string, unknown][]): Channel {
  const down = createEvents()
  const up = createEvents()
  return {
    told,
    tell(name, value) {
      told.push([name, value])
      down.emit(name, value)
    },
    hear: up.on,
    answer: up.emit,
    listen(name, listener) {
      down.on(name, listener)
      for (const [said, value] of told) if (said === name) listener(value)
    },
  }
}
