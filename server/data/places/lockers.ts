import { refuse } from '../../refusal'
import { inDays } from '../dates'
import { recordsOfPeople } from '../records'
import { sampleUsers } from '../people/people'

/** A cabinet with lockers. Its screen shows a QR code that contains the token. */
interface Cabinet {
  id: string
  name: string
  token: string
  compartments: number
}

/** A locker that a person uses, or has used. */
export interface LockerRental {
  cabinet: Cabinet
  person: number
  number: number
  /** Opens the locker without a phone. */
  password: string
  stored: Date
  taken?: Date
}

export const cabinets: Cabinet[] = [
  { id: 'LZ01', name: '鹭洲体育中心东门', token: 'east-gate', compartments: 24 },
  { id: 'WC02', name: '望潮桥南跑步驿站', token: 'bridge', compartments: 12 },
]

const lockerRentals = recordsOfPeople<LockerRental>()

/** The lockers that a person uses or has used, the newest first. */
export const lockerRentalsOf = (person: number) => lockerRentals.filter(rental => rental.person === person).reverse()

const isFree = (cabinet: Cabinet, number: number) =>
  !lockerRentals.some(rental => rental.cabinet === cabinet && rental.number === number && !rental.taken)

/** Opens the locker with the person's things, and frees it. If they have none in this cabinet, opens an empty one. */
export function useCabinet(person: number, id: string, token: string) {
  const cabinet = cabinets.find(cabinet => cabinet.id === id && cabinet.token === token) ?? refuse('二维码已失效')
  const mine = lockerRentals.find(rental => rental.cabinet === cabinet && rental.person === person && !rental.taken)
  if (mine) {
    mine.taken = new Date()
    return mine
  }
  const numbers = Array.from({ length: cabinet.compartments }, (_, at) => at + 1)
  const number = numbers.find(number => isFree(cabinet, number)) ?? refuse('柜子已满，请换一个')
  return addRental(cabinet, person, number, new Date())
}

function addRental(cabinet: Cabinet, person: number, number: number, stored: Date, taken?: Date) {
  const password = String(((stored.getTime() / 1000 + number * 7919) | 0) % 1_000_000).padStart(6, '0')
  const rental: LockerRental = { cabinet, person, number, password, stored, taken }
  lockerRentals.push(rental)
  return rental
}

const [hall, bridge] = cabinets
const { qing, man } = sampleUsers
addRental(bridge!, qing.id, 7, inDays(-12, '6:35'), inDays(-12, '8:02'))
addRental(hall!, qing.id, 3, inDays(-4, '18:50'), inDays(-4, '20:41'))
addRental(bridge!, man.id, 1, inDays(0, '0:10'))
addRental(bridge!, qing.id, 2, inDays(0, '0:12'))
