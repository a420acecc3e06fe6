import { clockText } from '@/ui/runs/run-clock'

/** The result of a run on the treadmill, as texts. */
export interface TreadmillResult {
  /** The time for a kilometre. */
  speed: string
  time: string
  km: string
  steps: string
  /** Steps a minute. */
  pace: string
  power: string
}

export const figuresOf = (result: Partial<TreadmillResult>) => [
  { name: '平均配速', value: result.speed },
  { name: '用时', value: result.time },
  { name: '公里数', value: result.km },
  { name: '步数', value: result.steps },
  { name: '平均步频', value: result.pace },
  { name: '消耗(千卡)', value: result.power },
]

/** Such as "00:05:30" or "1:05:30". */
export const timeText = (seconds: number) => clockText(seconds).replace(/^0(?=[1-9])/, '')

export function cadenceText(seconds: number, steps: number) {
  const minutes = Number((seconds / 60).toFixed(2))
  return minutes ? (steps / minutes).toFixed(2) : '0'
}
