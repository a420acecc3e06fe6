import { randomUUID } from 'node:crypto'
import { refuse } from '../../refusal'
import { nextId } from '../ids'
import { personOf, residents } from '../people/people'

/** Somebody whose face belongs to their name and number. */
interface Proven {
  id: string
  /** Who has shown them. */
  by: number
  realname: string
  card: string
  phone: string
}

/** Who comes along to a race. */
export interface Companion {
  id: number
  person: number
  realname: string
  card: string
  phone: string
  isProven: boolean
  isWell: boolean
}

const proven: Proven[] = []
const companions: Companion[] = []

export function prove(known: Omit<Proven, 'id'>) {
  const id = randomUUID()
  proven.push({ id, ...known })
  return id
}

export const companionsOf = (person: number) => companions.filter(companion => companion.person === person)

/** Somebody who comes along already is not added again: the reply was lost. */
export function addCompanion(person: number, proof?: string) {
  const { realname, card, phone } =
    proven.find(({ id, by }) => id === proof && by === person) ?? refuse('请先核验随行人员的身份')
  if (card === personOf(person)?.identity?.card) refuse('不能添加自己')
  if (!companionsOf(person).some(companion => companion.card === card))
    companions.push({ id: nextId(companions), person, realname, card, phone, isProven: true, isWell: true })
}

export function removeCompanion(person: number, id: number) {
  const at = companions.findIndex(companion => companion.id === id && companion.person === person)
  if (at < 0) refuse('随行人员不存在')
  companions.splice(at, 1)
}

/** Who may use a ticket that somebody has: they themselves, and who comes along. */
export const guestsOf = (person: number) =>
  [personOf(person)?.identity, ...companionsOf(person).filter(({ isProven }) => isProven)].flatMap(known =>
    known ? [{ realname: known.realname, card: known.card }] : [],
  )

const { qing } = residents
const sample = { person: qing.id, phone: '', isProven: true, isWell: true }
companions.push(
  { ...sample, id: 1, realname: '许志远', card: '470102196803154138' },
  { ...sample, id: 2, realname: '周小满', card: '470102201109024126', isProven: false },
)
