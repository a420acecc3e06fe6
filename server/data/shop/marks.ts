import { inDays } from '../dates'
import { recordsOfPeople } from '../records'
import { sampleUsers } from '../people/people'

/** What people mark: favourite goods and shops that they follow. Goods that they looked at are marked automatically. */
export type MarkKind = 'favourite' | 'shop' | 'seen'

interface Mark {
  kind: MarkKind
  person: number
  /** Id of the goods or the shop. */
  id: number
  time: Date
}

const marks = recordsOfPeople<Mark>()

/** A person's favourite goods, followed shops or seen goods, the newest first. */
export const marksOf = (person: number, kind: MarkKind) =>
  marks.filter(mark => mark.person === person && mark.kind === kind).sort((a, b) => b.time.getTime() - a.time.getTime())

export const isMarked = (person: number | undefined, kind: MarkKind, id: number) =>
  marks.some(mark => mark.person === person && mark.kind === kind && mark.id === id)

export const countMarks = (kind: MarkKind, id: number) =>
  marks.filter(mark => mark.kind === kind && mark.id === id).length

export function unmark(person: number, kind: MarkKind, id: number) {
  const at = marks.findIndex(mark => mark.person === person && mark.kind === kind && mark.id === id)
  if (at >= 0) marks.splice(at, 1)
  return at >= 0
}

/**
 * Adds goods or a shop to a person's marks, such as the favourites. If the mark exists already, only its time changes.
 */
export function mark(person: number, kind: MarkKind, id: number, time = new Date()) {
  unmark(person, kind, id)
  marks.push({ kind, person, id, time })
}

/** Marks goods or a shop, for example as a favourite, or removes the mark. Returns whether the mark exists now. */
export function toggleMark(person: number, kind: MarkKind, id: number) {
  if (unmark(person, kind, id)) return false
  mark(person, kind, id)
  return true
}

const { qing } = sampleUsers
/** Id of goods that are no longer sold, but are still among the sample user's favourites. */
const REMOVED_GOODS_ID = 90
for (const [at, id] of [11, 13, REMOVED_GOODS_ID, 4].entries()) mark(qing.id, 'favourite', id, inDays(-at - 1, '20:30'))
for (const [at, id] of [2, 1].entries()) mark(qing.id, 'shop', id, inDays(-at - 4, '12:10'))
for (const [at, id] of [1, 17, 13, 9, REMOVED_GOODS_ID, 11, 20, 4, 6].entries())
  mark(qing.id, 'seen', id, inDays(-Math.floor(at / 3), `${9 + at}:15`))
