import { matchReporting, walkReporting, type StepReporting } from '@/core/runs/step-walks'

/** By page name: how the page records steps, and the ms until the ring round its stop button is full. */
export const STEP_PAGES: Record<string, StepReporting & { ring: number }> = {
  walkAndroid: { ...walkReporting, ring: 3000 },
  walkiOS: { ...walkReporting, ring: 3500 },
  runStartAndroid: { ...matchReporting, ring: 3000 },
  runStartIos: { ...matchReporting, ring: 3500 },
}
