import { stepMatch, stepWalk, type StepKind } from '@/core/runs/step-walks'

/** By page name: how the page records steps, and the ms until the ring round its stop button is full. */
export const STEP_PAGES: Record<string, StepKind & { ring: number }> = {
  walkAndroid: { ...stepWalk, ring: 3000 },
  walkiOS: { ...stepWalk, ring: 3500 },
  runStartAndroid: { ...stepMatch, ring: 3000 },
  runStartIos: { ...stepMatch, ring: 3500 },
}
