import { readRecord } from '@/platform/pages'
import type { SlotRow, SlotCell } from '@/ui/days/SlotGrid.vue'
import type { BallDay, GridPick } from './booking'

/** The server's record of one court at one time. Its price is in the day's `config`. */
export interface Cell {
  /** 1: sold. */
  status: number | string
  /** Points to pay on top of the price. */
  integral: number | string
}

/** A court at a time that the user has chosen, as the page that confirms the order needs it. */
export interface ChosenCell {
  time: { startTime: string; endTime: string }
  field: string
  unitPrice: number | string
  /** Index of `time` among the day's times. */
  index: number
  integral: number | string
}

/** A row of the grid: a time at which courts can be booked, or a closed one. */
export interface GridSlot extends SlotRow {
  slot: number
}

export const isSame = (one: GridPick, other: GridPick) => one.slot === other.slot && one.field === other.field

interface DayConfig {
  money?: { whole?: (number | string)[][] }
  time?: { whole?: { start_time?: string; end_time?: string }[] }
}

/** Reads the courts and times of a day for the grid. Without `cells`, it is unknown which of them are free. */
export function readDay({ config }: BallDay, cells: (Cell | null)[] | undefined, picks: GridPick[]) {
  const { money, time } = readRecord<DayConfig>(config) ?? {}
  const prices = money?.whole ?? []
  const width = prices[0]?.length ?? 0
  const cellAt = (slot: number, field: number): SlotCell => {
    const cell = cells?.[slot * width + field]
    const state = !cell ? 'unknown' : Number(cell.status) === 1 ? 'sold' : 'free'
    const isPicked = picks.some(pick => isSame(pick, { slot, field }))
    return { price: prices[slot][field], points: cell?.integral, state: isPicked ? 'chosen' : state }
  }
  const slots = prices.map((row, slot): GridSlot => {
    const { start_time: start = '', end_time: end = '' } = time?.whole?.[slot] ?? {}
    return { slot, start, end, cells: start ? row.map((_, field) => cellAt(slot, field)) : [] }
  })
  return { fields: Array.from({ length: width }, (_, at) => `${at + 1}号场地`), slots }
}

/** The chosen cells with their present price. `isGone`: another user has booked the cell meanwhile. */
export function chosenIn(
  { fields, slots }: ReturnType<typeof readDay>,
  cells: (Cell | null)[] | undefined,
  picks: GridPick[],
) {
  return picks.flatMap(({ slot, field }) => {
    const { start, end, cells: row } = slots[slot] ?? { cells: [] }
    if (!row[field]) return []
    const { price, points = '' } = row[field]
    const cell: ChosenCell = {
      time: { startTime: start, endTime: end },
      field: fields[field],
      unitPrice: price,
      index: slot,
      integral: points,
    }
    const isGone = Number(cells?.[slot * fields.length + field]?.status) === 1
    return [{ cell, pick: { slot, field }, isGone }]
  })
}
