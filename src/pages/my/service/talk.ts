import { shop } from '@/core/api/shop'
import { chat } from '@/core/chat'
import type { ChatMessage } from '@/core/chat-history'
import { inBackground } from '@/core/failures'
import { take } from '@/core/records'
import { session } from '@/core/session'
import { uploadTo } from '@/core/uploads'
import { events } from '@/platform/events'
import { HttpFailure } from '@/platform/http'
import { onUnload } from '@/platform/pages'
import { useChatRoom, type Said } from '@/ui/talks/chat-room'

/** Who answers for a shop. */
export interface Shopkeeper {
  /** The shop's own number. */
  id: number
  user_id: number
  shopname: string
  avatar: string
  isOnline: number
}

/** What a message says, by its type. */
export interface Contents {
  text: { text: string }
  img: { url: string; w: number; h: number }
  /** `length` in seconds. */
  voice: { url: string; length: number }
  goods: { id: number; image: string; price: number | string; title: string }
  order: { id: number; order_no: string; state: number; goods: OrderedGoods[] }
}
export interface OrderedGoods {
  image: string
  title: string
  price: number | string
  number: number
  /** The chosen option, in words. */
  difference: string
  refund_status: number
}
export type Content = { [Type in keyof Contents]: { type: Type; content: Contents[Type] } }[keyof Contents]

const KINDS: readonly string[] = ['text', 'img', 'voice', 'goods', 'order'] satisfies (keyof Contents)[]
export const contentOf = ({ message }: ChatMessage) =>
  message && KINDS.includes(message.type) ? (message as Content) : undefined

function wordsOf({ type, content }: Content) {
  if (type === 'text') return content.text
  return type === 'voice' ? `${content.length}秒语音` : type
}

/** The talk with who answers for a shop: what the servers kept, and what comes while it is open. */
export function useShopTalk(keeper: Shopkeeper) {
  const peer = keeper.user_id

  /** Each phone counts the messages of its talk for itself, also two phones of one person. */
  const keyOf = ({ form, id }: ChatMessage, text: string) => `${form.id}-${id}-${text}`
  function lineOf(message: ChatMessage): Said {
    const said = contentOf(message)
    const text = said ? wordsOf(said) : ''
    return {
      key: keyOf(message, text),
      isOwn: message.to_id === peer,
      user: message.form.id,
      avatar: message.form.avatar,
      text,
      message,
    }
  }
  const isShown = (message: ChatMessage) => message.type === 'sys' || !!contentOf(message)

  const room = useChatRoom({
    talk: `shop-${peer}`,
    async load(page) {
      const { data, last_page } = take(await shop.talk({ to_id: peer, page }), {
        data: [] as ChatMessage[],
        last_page: 1,
      })
      return { lines: data.filter(isShown).map(lineOf).reverse(), isFirst: page >= last_page }
    },
    async send({ message, text }) {
      const said = message && contentOf(message)
      if (!said) return undefined
      // A recording is on the phone until it has been stored.
      if (said.type === 'voice' && said.content.url.startsWith('file:'))
        said.content.url = (await uploadTo('shop')(said.content.url)).fullurl
      if (!(await chat.send(message))) throw new HttpFailure('request:fail 没有连接到客服')
      const { id, avatar, shopname } = keeper
      chat.update({ type: 'send', data: message, shop: { id, user_id: peer, name: shopname, avatar } })
      return keyOf(message, text)
    },
  })

  chat.setIschat({ notice: false })
  const stop = events.on<ChatMessage>('onChat', message => {
    if (message.form.id === peer && isShown(message)) room.hear(lineOf(message))
  })
  // In the background, or without a network, the app was not on the line.
  const stopWaiting = events.on('onChatOpen', () => void inBackground(room.catchUp))
  onUnload(() => {
    stop()
    stopWaiting()
    chat.update({ type: 'del', id: peer })
    chat.setIschat({ notice: true, number: 0 })
  })

  function say(message: Content) {
    const { id, avatar = '', nickname = '' } = session.vuex_user
    const { key, ...line } = lineOf({
      // Not one more than the last: an answer may have come in behind later messages.
      id: Math.max(0, ...room.lines.map(({ message }) => message?.id ?? 0)) + 1,
      type: 'chat',
      to_id: peer,
      form: { id: id ?? 0, avatar, name: nickname },
      message,
      createtime: Math.floor(Date.now() / 1000),
    })
    void room.say(line)
  }
  return { room, say }
}
