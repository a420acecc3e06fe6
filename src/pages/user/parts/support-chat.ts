import { shop } from '@/core/api/shop'
import { chat } from '@/core/chat/chat'
import type { ChatMessage } from '@/core/chat/chat-history'
import { inBackground } from '@/core/api/failures'
import { session } from '@/core/session/session'
import { toast } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { HttpFailure } from '@/platform/http'
import { onUnload, usePageStyle } from '@/platform/pages'
import { useChatRoom, type ChatRoom } from '@/ui/chat/chat-room'
import { toShownMessage, newShownMessage, prepareMessage, type MessageBody } from '@/ui/chat/message'

/** A question that support suggests, as it may be what the user wants to know. */
export interface Suggestion {
  id: number
  title: string
  /** The message that is sent when the user taps this question. */
  keywords: string
}
export interface HelpArticle {
  id: number
  title: string
  content: string
}

/** Longer than the pause between two tries to connect, which is at most 30 seconds. */
const CONNECT_TIMEOUT_MS = 40_000

/** Waits for the chat connection: without it, the answer would get lost. */
async function getConnected() {
  let timer: ReturnType<typeof setTimeout> | undefined
  const lost = new Promise((_, reject) => {
    timer = setTimeout(() => reject(new HttpFailure('request:fail 没有连接到客服')), CONNECT_TIMEOUT_MS)
  })
  await Promise.race([chat.ready(), lost]).finally(() => clearTimeout(timer))
}

/** Avatar for staff who have none. */
const DEFAULT_AVATAR = new URL('/static/shop/common/logo.png', location.href).href

/** The chat with the shop's support. It isn't stored: each visit begins a new one. */
export function useSupportChat() {
  const style = usePageStyle()
  /** The staff member who answers; 0 until the first answer. */
  let to_id = 0

  const room: ChatRoom = useChatRoom({
    // Phones have stored unsent messages under this name.
    name: 'desk',
    load: async () => ({ lines: [], isFirst: true }),
    async prepare(line) {
      // The user's first message gets the number 2, as the greeting has the number 1.
      await prepareMessage(line, room, 2)
      await getConnected()
    },
    async send({ message }) {
      if (!message) return undefined
      await shop.askDesk(message)
      return toShownMessage(message, true).key
    },
  })

  const stop = events.on<ChatMessage>('onService', message => {
    const { form } = message
    to_id = form.id
    if (form.name) style({ title: form.name })
    if (message.message?.type === 'end') return toast(String(message.message.content))
    const line = toShownMessage(message, false)
    room.hear({ ...line, avatar: line.avatar || DEFAULT_AVATAR })
  })
  let isGone = false
  onUnload(() => {
    stop()
    isGone = true
  })
  void chat.ready().then(() => {
    if (!isGone) void inBackground(() => shop.greetDesk({ id: 1, type: 'service', form_id: session.vuex_user.id }))
  })

  const say = (message: MessageBody) => void room.say(newShownMessage(message, { type: 'service', to_id }))
  return { room, say }
}
