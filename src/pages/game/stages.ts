import { formatDate } from '@/core/values/dates'
import { UNKNOWN } from '@/core/values/decimal'

/** A match's time as text; `UNKNOWN` if the match doesn't have it. */
export const matchTimeText = (seconds: number, pattern: string) =>
  seconds ? formatDate(seconds * 1000, pattern) : UNKNOWN

/** For each stage, two lengths of the progress line in percent: before the stage's time, and exactly at this time. */
const LINE_PERCENT = [
  [0, 15],
  [30, 50],
  [67, 84],
]

/**
 * `progress`: how far the line of the stages reaches, in percent. `reached`: how many stages are lit. The last one, the
 * match itself, is lit only once it is running.
 */
export function stageAt(now: number, moments: readonly number[]) {
  for (const [at, moment] of moments.entries()) {
    if (!moment || now < moment) return { progress: LINE_PERCENT[at][0], reached: at }
    if (now === moment) return { progress: LINE_PERCENT[at][1], reached: Math.min(at + 1, moments.length - 1) }
  }
  return { progress: 100, reached: moments.length }
}
