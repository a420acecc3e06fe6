import { clockText, paceText } from '@/ui/runs/run-clock'

/** How the run of an event is recorded. `RUN_PAGES` has one such record for each page. */
export interface RunKind {
  /** Along a route with check points: from start to finish, without pauses. */
  isRoute?: boolean
  /** On an iPhone, the app also counts steps, announces kilometres, and notices when the phone lies still. */
  isIphone?: boolean
  /** How long it takes until the ring round the lock is full, in ms. */
  unlockRing?: number
}

export const RUN_PAGES: Record<string, RunKind> = {
  runAndroid: { unlockRing: 2000 },
  runIOS: { isIphone: true, unlockRing: 3000 },
  runAndroidRoute: { isRoute: true },
  runIOSRoute: { isRoute: true, isIphone: true },
}

/** Kilometres with two decimals, cut off and never rounded up. */
export const kilometresText = (kilometres: number) => (Math.floor(kilometres * 100 + 1e-6) / 100).toFixed(2)

/** Figures of a run as texts, for its own page and for its result. */
export const figuresOf = ({ distance, time }: { distance: number; time: number }, kcalPerKilometre: number) => ({
  km: kilometresText(distance),
  pace: distance > 0 ? paceText(distance, time) : "00'00''",
  use_time: clockText(time),
  calorie: distance > 0 ? (distance * kcalPerKilometre).toFixed(2) : '0000',
})
export type RunFigures = ReturnType<typeof figuresOf>
