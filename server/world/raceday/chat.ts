import { minutesAfter } from '../dates'
import { eventOf, type CityEvent } from '../events/events'
import { residents } from '../people/people'

/** What staff and runners of one race say to each other. */
export interface RaceMessage {
  id: number
  event: CityEvent
  person: number
  text: string
  /** What was spoken, as an address of its sound. */
  sound?: string
  /** The writer's phone gives it, and sends it again when no answer has come. */
  key?: string
  time: Date
}

const messages: RaceMessage[] = []
/** Up to which message somebody has read. */
const read = new Map<string, number>()
const keyOf = (person: number, event: CityEvent) => `${person}:${event.id}`

export const messagesAt = (event: CityEvent) => messages.filter(message => message.event === event)

export const unreadAt = (person: number, event: CityEvent) =>
  messagesAt(event).filter(message => message.person !== person && message.id > (read.get(keyOf(person, event)) ?? 0))
    .length

export const readAll = (person: number, event: CityEvent) => void read.set(keyOf(person, event), messages.length)

export function say(event: CityEvent, person: number, known: Pick<RaceMessage, 'text'> & Partial<RaceMessage>) {
  const message: RaceMessage = { id: messages.length + 1, event, person, time: new Date(), ...known }
  messages.push(message)
  return message
}

const { yue, mu, lu } = residents
const today = eventOf(6)
say(today, yue.id, { text: '文津桥路口今天封路，选手可以放心跑。', time: minutesAfter(new Date(), -48) })
say(today, lu.id, { text: '2号医疗点有冷却喷雾，抽筋不要硬撑。', time: minutesAfter(new Date(), -31) })
say(today, mu.id, { text: '望潮桥补给站的香蕉够所有人吃，后面的选手不用急。', time: minutesAfter(new Date(), -12) })
