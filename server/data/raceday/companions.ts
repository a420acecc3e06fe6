import { randomUUID } from 'node:crypto'
import { refuse } from '../../refusal'
import { nextId } from '../ids'
import { recordsOfPeople } from '../records'
import { personOf, sampleUsers } from '../people/people'

/** Somebody whose face has been checked against their name and identity number. */
interface CheckedPerson {
  id: string
  /** Id of the user who had this person's identity checked. */
  by: number
  realname: string
  card: string
  phone: string
}

/** Somebody who comes along to a race with a user. */
export interface Companion {
  id: number
  person: number
  realname: string
  card: string
  phone: string
  isProven: boolean
  isWell: boolean
}

const checkedPeople: CheckedPerson[] = []
const companions = recordsOfPeople<Companion>()

export function addCheckedPerson(known: Omit<CheckedPerson, 'id'>) {
  const id = randomUUID()
  checkedPeople.push({ id, ...known })
  return id
}

export const companionsOf = (person: number) => companions.filter(companion => companion.person === person)

/**
 * Adds a companion whose identity has been checked. The app may send this twice, so a known companion isn't added
 * again.
 */
export function addCompanion(person: number, proof?: string) {
  const { realname, card, phone } =
    checkedPeople.find(({ id, by }) => id === proof && by === person) ?? refuse('请先核验随行人员的身份')
  if (card === personOf(person)?.identity?.card) refuse('不能添加自己')
  if (!companionsOf(person).some(companion => companion.card === card))
    companions.push({ id: nextId(companions), person, realname, card, phone, isProven: true, isWell: true })
}

export function removeCompanion(person: number, id: number) {
  const at = companions.findIndex(companion => companion.id === id && companion.person === person)
  if (at < 0) refuse('随行人员不存在')
  companions.splice(at, 1)
}

/** Everybody to whom a user can bind a ticket: the user, and companions whose identity has been checked. */
export const possibleTicketHolders = (person: number) =>
  [personOf(person)?.identity, ...companionsOf(person).filter(({ isProven }) => isProven)].flatMap(known =>
    known ? [{ realname: known.realname, card: known.card }] : [],
  )

const { qing } = sampleUsers
const sample = { person: qing.id, phone: '', isProven: true, isWell: true }
companions.push(
  { ...sample, id: 1, realname: '许志远', card: '470102196803154138' },
  { ...sample, id: 2, realname: '周小满', card: '470102201109024126', isProven: false },
)
