import { wordLike } from '@/core/records'

/** Somebody's line on a board. */
export interface Ranked {
  id?: number
  /** For who stands elsewhere than the list says. Servers send 0 or nothing for who has no place. */
  place?: number | string | null
  /** Left out where nobody has one. */
  avatar?: string | null
  /** The first sign of the name stands in place of a missing picture. */
  initial?: true
  name: string
  note?: string
  value?: number | string | null
  unit?: string
}

/** What a board's list loads. */
export interface BoardPage {
  data: Ranked[]
  last_page?: number
  /** The user's line, for who has one. */
  own?: Ranked
}

const MEDALS: Record<string, string | undefined> = {
  1: '/static/image/0.png',
  2: '/static/image/1.png',
  3: '/static/image/2.png',
}
export const medalOf = (place: Ranked['place']) => MEDALS[place ?? '']

/** They also travel as text. */
export const placeOf = (place: Ranked['place']) => wordLike(0, place ?? '') || '---'

export function figureOf(value: Ranked['value']) {
  const figure = wordLike(0, value ?? '')
  return typeof figure === 'number' ? figure.toLocaleString('en') : String(value ?? '')
}
