import { toTypeOf } from '@/core/api/records'

/** A row of a ranking. */
export interface Ranked {
  id?: number
  /**
   * Place in the ranking. Needed only if it doesn't follow from the order of the list, as in the user's own row.
   * Servers send 0 or nothing for users without a place.
   */
  place?: number | string | null
  /** Left out if the rows of this ranking have no avatars. */
  avatar?: string | null
  /** If there is no avatar, the first character of the name is shown instead. */
  initial?: true
  name: string
  note?: string
  value?: number | string | null
  unit?: string
}

/** A page of a ranking, as its list loads it. */
export interface RankingPage {
  data: Ranked[]
  last_page?: number
  /** The signed-in user's row, if they have one. */
  own?: Ranked
}

const MEDALS: Record<string, string | undefined> = {
  1: '/static/image/0.png',
  2: '/static/image/1.png',
  3: '/static/image/2.png',
}
export const medalOf = (place: Ranked['place']) => MEDALS[place ?? '']

/** The place as a number, or "---" if there is none. Some servers send it as text. */
export const rankText = (place: Ranked['place']) => toTypeOf(0, place ?? '') || '---'

export function valueText(value: Ranked['value']) {
  const figure = toTypeOf(0, value ?? '')
  return typeof figure === 'number' ? figure.toLocaleString('en') : String(value ?? '')
}
