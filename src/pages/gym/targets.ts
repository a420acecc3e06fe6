import type { RoomExercise } from './room'

export type Unit = '数量' | '时间'

/** The goal of all members of a room in one exercise: a number of repetitions or of minutes. */
export interface Target extends RoomExercise {
  unit: Unit
  value: number
}

export const MAX_TARGETS = 4
const firstAmount = (title: string, unit: Unit) => (unit === '时间' ? 1 : title === '跳绳' ? 100 : 10)

export const targetOf = ({ id, title }: RoomExercise): Target => ({
  id,
  title,
  unit: '数量',
  value: firstAmount(title, '数量'),
})
export const withUnit = (target: Target, unit: Unit): Target => ({
  ...target,
  unit,
  value: firstAmount(target.title, unit),
})

/** The amounts to choose from: minutes in steps of 1, counts in steps of 10, or 100 for rope skipping. */
export function amountsFor({ id, unit }: Target) {
  const step = unit === '时间' ? 1 : Number(id) === 1 ? 100 : 10
  return Array.from({ length: 10 }, (_, at) => (at + 1) * step)
}

/** Returns a target as the servers need it: they count time in seconds, not in minutes. */
export const toServerTarget = ({ id, unit, value }: Target) =>
  unit === '时间' ? { project: id, number: value * 60, company: 1 } : { project: id, number: value, company: 2 }
