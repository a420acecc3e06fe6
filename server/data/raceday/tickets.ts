import { refuse } from '../../refusal'
import { recordsOfPeople } from '../records'
import { sampleUsers } from '../people/people'
import { eventOf, type CityEvent } from '../events/events'
import { possibleTicketHolders } from './companions'

/** Admits a spectator to an event. */
export interface Ticket {
  number: string
  event: CityEvent
  category: string
  session: string
  person: number
  /** The person to whom the ticket is bound. */
  holder?: { realname: string; card: string }
}

const tickets = recordsOfPeople<Ticket>({ outliveAccount: true })

export const ticketsOf = (person: number) => tickets.filter(ticket => ticket.person === person)

/** Binds a ticket to the user or a companion. After that, it can't be bound to anybody else. */
export function bindTicket(person: number, number = '', card = '') {
  const ticket = ticketsOf(person).find(ticket => ticket.number === number.trim()) ?? refuse('没有找到这张门票')
  const guest = possibleTicketHolders(person).find(guest => guest.card === card) ?? refuse('请选择人员')
  if (ticket.holder && ticket.holder.card !== card) refuse('门票已绑定其他人员')
  ticket.holder = guest
}

const { qing } = sampleUsers
const court = { event: eventOf(5), person: qing.id }
tickets.push(
  { ...court, number: 'QL5-20318', category: '男子组 决赛', session: '第12场' },
  { ...court, number: 'QL5-20319', category: '男子组 决赛', session: '第12场' },
)
bindTicket(qing.id, 'QL5-20318', qing.identity?.card)
