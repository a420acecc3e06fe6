import type { ChatMessage } from '../../sockets/chat-frames'
import { inDays, minutesAfter, unixSeconds } from '../dates'
import { goods } from './goods'
import { personOf, sampleUsers, type Person } from '../people/people'
import { shops } from './shops'

/** All messages between users and shopkeepers, the oldest first. */
const messages: ChatMessage[] = []
export const shopChat = (one: number, other: number) =>
  messages.filter(({ form, to_id }) => (form.id === one && to_id === other) || (form.id === other && to_id === one))

export const storeMessage = (message: ChatMessage) => void messages.push(message)

/** By reader and other person: how many messages of their chat the reader has read. */
const readCounts = new Map<string, number>()
const keyOf = (reader: number, other: number) => `${reader} ${other}`

export const markShopChatRead = (reader: number, other: number) =>
  void readCounts.set(keyOf(reader, other), shopChat(reader, other).length)

export const unreadCountIn = (reader: number, other: number) =>
  shopChat(reader, other)
    .slice(readCounts.get(keyOf(reader, other)) ?? 0)
    .filter(({ form }) => form.id === other).length

/** Everybody with whom a person has chatted, the latest first. */
export const chatPartnersOf = (person: number) => [
  ...new Set(
    messages
      .filter(({ form, to_id }) => form.id === person || to_id === person)
      .map(({ form, to_id }) => (form.id === person ? to_id : form.id))
      .reverse(),
  ),
]

export const isShopkeeper = (id: number) => shops.some(({ staff }) => staff === id)

const photoMessage = (name: string, w: number, h: number) => ({
  type: 'img',
  content: { url: `/uploads/${name}.png`, w, h },
})
const text = (text: string) => ({ type: 'text', content: { text } })

/** A shopkeeper's replies, used in turn. */
const SHOPKEEPER_REPLIES = [
  text('在的，请说。'),
  text('有货，今天下单明天中午前送到。[微笑]'),
  photoMessage('ware-shoe-coral', 640, 480),
  text('这双偏大半码，平时穿 38 的选 37.5。'),
  text('七天内没穿出门都可以退。'),
]

/**
 * Replies to questions about the app. Its help robot is a chat with a shopkeeper, so shopkeepers get such questions.
 */
const APP_REPLIES: [about: RegExp, answer: string][] = [
  [/报名|参赛/, '在首页打开一场赛事，选好组别，填上报名卡就能报名。报过的在“我的 - 订单”里，线上赛在“我的 - 赛事”里。'],
  [/场地|订场/, '在首页打开“体育场地”，选好日期和时间就能预订，订单在“我的 - 订单”里。'],
  [/证书|成绩/, '比赛结束后，证书在“我的 - 证书”里。'],
]

export function answerOf({ id, form, to_id, message }: ChatMessage): ChatMessage | undefined {
  const keeper = personOf(to_id)
  if (!keeper) return undefined
  const asked = JSON.stringify(message?.content ?? '')
  const topic = APP_REPLIES.find(([about]) => about.test(asked))
  return {
    id: id + 1,
    type: 'chat',
    to_id: form.id,
    form: { id: keeper.id, avatar: keeper.avatar, name: keeper.nickname },
    message:
      message?.type === 'voice'
        ? text('语音收到，我听一下。')
        : topic
          ? text(topic[1])
          : SHOPKEEPER_REPLIES[id % SHOPKEEPER_REPLIES.length],
    createtime: unixSeconds(new Date()),
  }
}

type Line = [from: Person, message: ChatMessage['message']]
function addSampleChat(one: Person, other: Person, since: Date, lines: Line[]) {
  lines.forEach(([from, message], at) =>
    storeMessage({
      id: at + 1,
      type: 'chat',
      to_id: from === one ? other.id : one.id,
      form: { id: from.id, avatar: from.avatar, name: from.nickname },
      message,
      createtime: unixSeconds(minutesAfter(since, at)),
    }),
  )
  markShopChatRead(one.id, other.id)
  markShopChatRead(other.id, one.id)
}

const { qing, mu, ye } = sampleUsers
const [shoe] = goods
addSampleChat(qing, ye, inDays(-5, '12:06'), [
  [qing, text('18L 的背包能放下一双鞋吗？')],
  [ye, text('能，底下那格就是放鞋的。')],
])
addSampleChat(qing, mu, inDays(-3, '18:20'), [
  [qing, text('你好，请问缓震跑鞋还有 37.5 吗？')],
  [mu, text('有的，珊瑚色和白色都有。')],
  [mu, photoMessage('ware-shoe-coral', 640, 480)],
  [qing, text('[好酷]好看')],
  [
    qing,
    {
      type: 'goods',
      content: {
        id: shoe!.id,
        image: `/uploads/${shoe!.photos[0]}.png`,
        price: shoe!.skus[0]!.price,
        title: shoe!.title,
      },
    },
  ],
  [qing, text('第一次跑半马，这双行不行？')],
  [mu, text('半马够用。先穿着跑两次五公里，别直接上赛道。')],
  [qing, text('记下了[赞]')],
  [qing, text('能不能送到望潮街道？')],
  [mu, text('能，市区都包邮，今天下单明天中午前到。')],
  [qing, text('好，我晚上下单。')],
  [mu, text('好的，有事随时找我。[微笑]')],
])
storeMessage({
  id: 13,
  type: 'chat',
  to_id: qing.id,
  form: { id: ye.id, avatar: ye.avatar, name: ye.nickname },
  message: text('新到了藤紫色，要不要留一个？'),
  createtime: unixSeconds(inDays(-1, '17:40')),
})
