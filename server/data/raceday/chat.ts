import { minutesAfter } from '../dates'
import { recordsOfPeople } from '../records'
import { eventOf, type CityEvent } from '../events/events'
import { sampleUsers } from '../people/people'

/** A message in the chat that staff and runners of one race share. */
export interface RaceMessage {
  id: number
  event: CityEvent
  person: number
  text: string
  /** A voice message, as a data URL. */
  sound?: string
  /**
   * A key that the sender's phone has chosen. If the phone gets no reply, it sends the message again with the same key.
   */
  key?: string
  time: Date
}

const messages = recordsOfPeople<RaceMessage>({ outliveAccount: true })
/** By person and race: id of the latest message that the person has read. */
const lastReadIds = new Map<string, number>()
const keyOf = (person: number, event: CityEvent) => `${person}:${event.id}`

export const messagesAt = (event: CityEvent) => messages.filter(message => message.event === event)

export const unreadCountAt = (person: number, event: CityEvent) =>
  messagesAt(event).filter(
    message => message.person !== person && message.id > (lastReadIds.get(keyOf(person, event)) ?? 0),
  ).length

export const markAllRead = (person: number, event: CityEvent) =>
  void lastReadIds.set(keyOf(person, event), messages.length)

export function addMessage(event: CityEvent, person: number, known: Pick<RaceMessage, 'text'> & Partial<RaceMessage>) {
  const message: RaceMessage = { id: messages.length + 1, event, person, time: new Date(), ...known }
  messages.push(message)
  return message
}

const { yue, mu, lu } = sampleUsers
const today = eventOf(6)
addMessage(today, yue.id, { text: '文津桥路口今天封路，选手可以放心跑。', time: minutesAfter(new Date(), -48) })
addMessage(today, lu.id, { text: '2号医疗点有冷却喷雾，抽筋不要硬撑。', time: minutesAfter(new Date(), -31) })
addMessage(today, mu.id, {
  text: '望潮桥补给站的香蕉够所有人吃，后面的选手不用急。',
  time: minutesAfter(new Date(), -12),
})
