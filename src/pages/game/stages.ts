import { formatDate } from '@/core/dates'
import { UNKNOWN } from '@/core/decimal'

/** A moment of a match, in seconds, as people read it; not every match has all. */
export const momentOf = (seconds: number, pattern: string) => (seconds ? formatDate(seconds * 1000, pattern) : UNKNOWN)

/** How far the line of the stages has come, in percent: before each of them, and at its very moment. */
const LINE = [
  [0, 15],
  [30, 50],
  [67, 84],
]

/**
 * Where a match stands among its stages: how far the line reaches, and how many are lit. The last, the race itself, is
 * lit once it runs.
 */
export function stageAt(now: number, moments: readonly number[]) {
  for (const [at, moment] of moments.entries()) {
    if (!moment || now < moment) return { progress: LINE[at][0], reached: at }
    if (now === moment) return { progress: LINE[at][1], reached: Math.min(at + 1, moments.length - 1) }
  }
  return { progress: 100, reached: moments.length }
}
