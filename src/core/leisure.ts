import { watch } from 'vue'
import { isOccupied } from './entrance'

/** Settles once nobody runs, trains, works or may have to call for help: what can wait interrupts none of that. */
export const leisure = () =>
  new Promise<void>(resolve => {
    const stop = watch(isOccupied, occupied => occupied || (queueMicrotask(() => stop()), resolve()), {
      immediate: true,
    })
  })
