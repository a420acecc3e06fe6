import { refuse } from '../refusal'
import { inDays } from './dates'
import { hasBlocked } from './follows'
import { residents } from './people'

/** What one person writes to another. */
export interface Message {
  id: number
  from: number
  to: number
  text: string
  time: Date
  isRead: boolean
}

const messages: Message[] = []

/** Between two people, the newest first. */
export const talkOf = (person: number, other: number) =>
  messages.filter(({ from, to }) => (from === person && to === other) || (from === other && to === person)).reverse()

/** Everybody that somebody talks with, whoever wrote last first. */
export function talksOf(person: number) {
  const others = messages
    .filter(({ from, to }) => [from, to].includes(person))
    .map(({ from, to }) => (from === person ? to : from))
  return [...new Set(others.reverse())].map(other => {
    const talk = talkOf(person, other)
    return { other, last: talk[0]!, unread: talk.filter(({ to, isRead }) => to === person && !isRead).length }
  })
}

export function write(from: number, to: number, text: string, time = new Date()) {
  if (hasBlocked(to, from)) refuse('对方已将你拉黑')
  const message: Message = { id: messages.length + 1, from, to, text, time, isRead: false }
  messages.push(message)
  return message
}

export const readTalk = (person: number, other: number) =>
  talkOf(person, other)
    .filter(({ to }) => to === person)
    .forEach(message => (message.isRead = true))

const { qing, zhe, man, ye } = residents
write(ye.id, qing.id, '周六徒步你带队尾可以吗？', inDays(-2, '20:10'))
write(qing.id, ye.id, '可以，我带急救包。', inDays(-2, '20:31'))
write(man.id, qing.id, '半马你穿哪双鞋？', inDays(-1, '12:44'))
write(qing.id, man.id, '旧的那双，不试新鞋。', inDays(-1, '12:50'))
readTalk(qing.id, ye.id)
readTalk(qing.id, man.id)
readTalk(ye.id, qing.id)
write(zhe.id, qing.id, '明早六点四十，望潮桥南，来吗？', inDays(-1, '21:20'))
write(zhe.id, qing.id, '有新来的，慢慢跑。', inDays(-1, '21:21'))
