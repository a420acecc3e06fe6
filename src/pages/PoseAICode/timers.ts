/** Timers that `clear` stops together. */
export function createTimers() {
  const running = new Set<ReturnType<typeof setTimeout>>()
  return {
    after: (ms: number, run: () => void) => void running.add(setTimeout(run, ms)),
    every: (ms: number, run: () => void) => void running.add(setInterval(run, ms)),
    clear() {
      running.forEach(clearTimeout)
      running.clear()
    },
  }
}
