import { clockText, paceText } from '@/ui/runs/run-clock'

/** How an event is run. Each row is a page. */
export interface RunKind {
  /** Along a route with check points: without pauses, and from one end to the other. */
  isRoute?: boolean
  /** The phone counts steps, says the kilometres, and knows when it lies still. */
  isIphone?: boolean
  /** How long it takes until the ring round the lock is full, in ms. */
  unlockRing?: number
}

export const RUNS: Record<string, RunKind> = {
  runAndroid: { unlockRing: 2000 },
  runIOS: { isIphone: true, unlockRing: 3000 },
  runAndroidRoute: { isRoute: true },
  runIOSRoute: { isRoute: true, isIphone: true },
}

/** Kilometres are cut, never rounded up. */
export const kilometresText = (kilometres: number) => (Math.floor(kilometres * 100 + 1e-6) / 100).toFixed(2)

/** What a run has come to, as its screen and its result show it. */
export const figuresOf = ({ distance, time }: { distance: number; time: number }, kcalPerKilometre: number) => ({
  km: kilometresText(distance),
  pace: distance > 0 ? paceText(distance, time) : "00'00''",
  use_time: clockText(time),
  calorie: distance > 0 ? (distance * kcalPerKilometre).toFixed(2) : '0000',
})
export type Figures = ReturnType<typeof figuresOf>
