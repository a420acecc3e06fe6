import { watch } from 'vue'
import { isOccupied } from './auth-guard'

/** Resolves once the user is neither at a workout nor at a race. Messages that can wait are shown only then. */
export const whenUnoccupied = () =>
  new Promise<void>(resolve => {
    const stop = watch(isOccupied, occupied => occupied || (queueMicrotask(() => stop()), resolve()), {
      immediate: true,
    })
  })
