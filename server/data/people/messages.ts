import { refuse } from '../../refusal'
import { inDays, minutesAfter } from '../dates'
import { hasBlockBetween, refuseIfBlocked } from './follows'
import { wantsNotice, sampleUsers } from './people'
import { nextId } from '../ids'

/** A message from one person to another. */
export interface Message {
  id: number
  from: number
  to: number
  text: string
  time: Date
  isRead: boolean
}

export const messages: Message[] = []

/** The messages between two people, the newest first. */
export const chatBetween = (person: number, other: number) =>
  messages.filter(({ from, to }) => (from === person && to === other) || (from === other && to === person)).reverse()

/** A person's chats, the one with the latest message first. */
export function chatsOf(person: number) {
  const others = messages
    .filter(({ from, to }) => [from, to].includes(person))
    .map(({ from, to }) => (from === person ? to : from))
  const heard = [...new Set(others.reverse())].filter(other => !hasBlockBetween(person, other))
  return heard.map(other => {
    const chat = chatBetween(person, other)
    return {
      other,
      last: chat[0]!,
      unread: chat.filter(({ to, isRead }) => to === person && !isRead).length,
    }
  })
}

export function sendMessage(from: number, to: number, text: string, time = new Date()) {
  refuseIfBlocked(from, to)
  if (!wantsNotice(to, 'isprivate')) refuse('对方没有开启私信')
  const message: Message = { id: nextId(messages), from, to, text, time, isRead: false }
  messages.push(message)
  return message
}

export const markChatRead = (person: number, other: number) =>
  chatBetween(person, other)
    .filter(({ to }) => to === person)
    .forEach(message => (message.isRead = true))

const { qing, zhe, man, ye } = sampleUsers

/**
 * Adds a sample chat, with a minute between two messages. Those that begin with "- " are by `person`, the others by
 * `other`.
 */
function addSampleChat(person: number, other: number, begun: Date, lines: string) {
  lines.split('\n').forEach((line, at) => {
    const [from, to] = line.startsWith('- ') ? [person, other] : [other, person]
    sendMessage(from, to, line.replace('- ', ''), minutesAfter(begun, at))
  })
}

addSampleChat(
  qing.id,
  zhe.id,
  inDays(-9, '20:02'),
  `今天第三百次集合，你没来。
- 闹钟响了，我没响。
来了四个人和一条狗。
- 狗跑了多少？
五公里，配速比我快。
- 那我明天来，跟狗一组。
六点四十，望潮桥南。
- 冷不冷？
前一公里冷，后面就不冷了。
- 穿几件？
跑起来刚好，站着有点凉，就对了。
- 记下了。
今天怎么样？
- 腿是我的，肺不是。
哈哈，第二次就好了。`,
)
addSampleChat(ye.id, qing.id, inDays(-2, '20:10'), '- 栖云山徒步你带队尾可以吗？\n可以，我带急救包。')
addSampleChat(
  qing.id,
  zhe.id,
  inDays(-2, '21:01'),
  `- 昨晚绕湖夜跑好玩吗？
好玩，湖边全是灯。
青禾，半马你报了吗？
- 报了！第一次跑这么远，有点慌
别慌，前五公里压在 6 分配速，后面跟着我就行。`,
)
addSampleChat(man.id, qing.id, inDays(-1, '12:44'), '- 半马你穿哪双鞋？\n旧的那双，不试新鞋。')
for (const { id } of [zhe, man, ye]) {
  markChatRead(qing.id, id)
  markChatRead(id, qing.id)
}
addSampleChat(zhe.id, qing.id, inDays(-1, '21:20'), '- 明早六点四十，望潮桥南，来吗？\n- 有新来的，慢慢跑。')
