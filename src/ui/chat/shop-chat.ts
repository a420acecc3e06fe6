import { shop } from '@/core/api/shop'
import { chat } from '@/core/chat/chat'
import { messageDefaults, readChat, type ChatMessage } from '@/core/chat/chat-history'
import { inBackground, Refusal } from '@/core/api/failures'
import { parseRecord } from '@/core/api/records'
import { session } from '@/core/session/session'
import { events } from '@/platform/events'
import { HttpFailure } from '@/platform/http'
import { onShow, onUnload, usePageStyle } from '@/platform/pages'
import { useContent } from '@/ui/page/content'
import { useChatRoom, type ChatRoom } from './chat-room'
import { contentOf, toShownMessage, newShownMessage, prepareMessage, type MessageBody } from './message'

/** The person who answers customers for a shop. */
export interface Shopkeeper {
  /** Id of the shop. */
  id: number
  user_id: number
  shopname: string
  avatar: string
  isOnline: number
  /** False if this person is a customer: a shopkeeper chats with customers on the same page. */
  isShop: boolean
}

/**
 * Loads the shopkeeper of a shop. The page's title shows the shop's name, or that from `titleOf`, and whether the
 * shopkeeper is online.
 */
export function useShopkeeper(id: string | undefined, titleOf = ({ shopname }: Shopkeeper) => shopname) {
  const style = usePageStyle()
  return useContent(async () => {
    const blank: Shopkeeper = { id: 0, user_id: 0, shopname: '', avatar: '', isOnline: 0, isShop: true }
    const keeper = parseRecord(await shop.shopOf({ id, type: 'chat' }), blank)
    if (!keeper.user_id) throw new Refusal('客服暂时不在，请稍后再试')
    style({ title: `${titleOf(keeper)}-${keeper.isOnline === 1 ? '在线' : '离线'}` })
    if (!keeper.isShop) style({ barButtons: [] })
    if (keeper.user_id === session.vuex_user.id) throw new Refusal('这是您自己的店铺，顾客的问题都在「消息中心」里')
    return keeper
  })
}

/** The chat with a shopkeeper: the messages that the servers have stored, and new ones while it is open. */
export function useShopChat(keeper: Shopkeeper) {
  const peer = keeper.user_id

  const read = (message: ChatMessage) => toShownMessage(message, message.to_id === peer)
  const isShown = (message: ChatMessage) => message.type === 'sys' || !!contentOf(message)
  /** Whether a stored message is from or to the signed-in user: others may have used this phone for the same shop. */
  const isOurs = ({ to_id, form }: ChatMessage) => [to_id, form.id].includes(session.vuex_user.id!)

  async function fetchPage(page: number) {
    const { data, last_page } = parseRecord(await shop.talk({ to_id: peer, page }), {
      data: [messageDefaults],
      last_page: 1,
    })
    return { lines: data.filter(isShown).map(read).reverse(), isFirst: page >= last_page }
  }

  const room: ChatRoom = useChatRoom({
    name: `shop-${peer}`,
    async load(page) {
      try {
        return await fetchPage(page)
      } catch (error) {
        // Without a network, show the messages that are stored on this phone.
        const isNeeded = error instanceof HttpFailure && !room.lines.some(({ key }) => key)
        const kept = page === 1 && isNeeded ? readChat(peer) : undefined
        if (!kept) throw error
        return { lines: kept.filter(isOurs).filter(isShown).map(read), isFirst: false }
      }
    },
    prepare: line => prepareMessage(line, room),
    async send({ message }) {
      if (!message) return undefined
      if (!(await chat.send(message))) throw new HttpFailure('request:fail 没有连接到客服')
      const { id, avatar, shopname } = keeper
      chat.update({ type: 'send', data: message, shop: { id, user_id: peer, name: shopname, avatar } })
      return read(message).key
    },
    // With this request, the servers also mark all messages as read.
    markRead: () => shop.shopOf({ id: keeper.id, type: 'chat' }),
  })

  // While the chat is shown, new messages aren't announced. A chat that was opened on top of this one turns the
  // announcements on again when it closes. So turn them off whenever this page is shown.
  const silence = () => chat.setIschat({ notice: false })
  silence()
  onShow(silence)
  const stop = events.on<ChatMessage>('onChat', message => {
    if ([message.form.id, message.to_id].includes(peer) && isShown(message)) room.hear(read(message))
  })
  // While the app was in the background or offline, it may have missed messages.
  const stopWaiting = events.on('onChatOpen', () => void inBackground(room.catchUp))
  onUnload(() => {
    stop()
    stopWaiting()
    chat.update({ type: 'del', id: peer })
    chat.setIschat({ notice: true, number: 0 })
  })

  const say = (message: MessageBody) => void room.say(newShownMessage(message, { type: 'chat', to_id: peer }))
  return { room, say }
}
