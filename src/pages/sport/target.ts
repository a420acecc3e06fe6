import type { User } from '@/core/session/session'

/** The kinds of goals that a user can set. */
export const GOAL_KINDS = [
  {
    key: 'distance',
    name: '距离',
    unit: '公里',
    prompt: '请输入目标公里数',
    tooMuch: '距离过远,请重新设定',
    digits: 2,
  },
  { key: 'minutes', name: '时长', unit: '分钟', prompt: '请输入目标时间', tooMuch: '时间过长,请重新设定', digits: 0 },
] as const
export type GoalKind = (typeof GOAL_KINDS)[number]

export const MAX_TARGET = 999.99

/** A goal's value as it is shown and stored: "5.00" kilometres, "30" minutes. */
export const targetText = ({ digits }: GoalKind, value: number | string) => (Number(value) || 0).toFixed(digits)

export const NO_TARGET: User['sportCustom'] = { minutes: null, distance: null }

/** The goal to store; undefined if its value is 0. */
export function targetOf(kind: GoalKind, value: string): User['sportCustom'] | undefined {
  const target = targetText(kind, value)
  return Number(target) > 0 ? { ...NO_TARGET, [kind.key]: target } : undefined
}
