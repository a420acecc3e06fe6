export type Listener<T = unknown> = (value: T) => void

export interface Events {
  /** Returns the function that removes the listener. */
  on<T = unknown>(name: string, listener: Listener<T>): () => void
  once<T = unknown>(name: string, listener: Listener<T>): () => void
  /** Without `listener`, removes all listeners of this event. */
  off<T = unknown>(name: string, listener?: Listener<T>): void
  emit(name: string, value?: unknown): void
}

/**
 * Creates a set of named events. `emit` calls the present listeners at once, in order. Listeners that are added during
 * this call don't get the event.
 */
export function createEvents(): Events {
  const listeners = new Map<string, Set<Listener>>()

  const events: Events = {
    on(name, listener) {
      const named = listeners.get(name) ?? new Set()
      listeners.set(name, named.add(listener as Listener))
      return () => events.off(name, listener)
    },
    once<T>(name: string, listener: Listener<T>) {
      const stop = events.on<T>(name, value => {
        stop()
        listener(value)
      })
      return stop
    },
    off(name, listener) {
      if (listener) listeners.get(name)?.delete(listener as Listener)
      else listeners.delete(name)
    },
    emit(name, value) {
      for (const listener of [...(listeners.get(name) ?? [])]) listener(value)
    },
  }
  return events
}

/** Events for the whole app. For events between a page and its sub-windows, use `usePageEvents`. */
export const events = createEvents()
