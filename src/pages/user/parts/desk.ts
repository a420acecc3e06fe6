import { shop } from '@/core/api/shop'
import { chat } from '@/core/chat'
import type { ChatMessage } from '@/core/chat-history'
import { inBackground } from '@/core/failures'
import { session } from '@/core/session'
import { toast } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { HttpFailure } from '@/platform/http'
import { onUnload, usePageStyle } from '@/platform/pages'
import { useChatRoom, type ChatRoom } from '@/ui/talks/chat-room'
import { lineOf, nextLine, prepare, type Content } from '@/ui/talks/message'

/** A question that somebody may mean. */
export interface Suggestion {
  id: number
  title: string
  /** What is sent for it. */
  keywords: string
}
export interface HelpArticle {
  id: number
  title: string
  content: string
}

/** So long a question waits for a connection, in ms: it takes at most half a minute until the next try. */
const PATIENCE = 40_000

/** What is asked while there is no connection is answered to nobody. */
async function getConnected() {
  let timer: ReturnType<typeof setTimeout> | undefined
  const lost = new Promise((_, reject) => {
    timer = setTimeout(() => reject(new HttpFailure('request:fail 没有连接到客服')), PATIENCE)
  })
  await Promise.race([chat.ready(), lost]).finally(() => clearTimeout(timer))
}

/** Of whoever has no picture. */
const LOGO = new URL('/static/shop/common/logo.png', location.href).href

/** The talk with the shop's service desk. Nobody keeps it: each visit begins anew. */
export function useDesk() {
  const style = usePageStyle()
  /** Who answers, once somebody has. */
  let to_id = 0

  const room: ChatRoom = useChatRoom({
    talk: 'desk',
    load: async () => ({ lines: [], isFirst: true }),
    async send({ message }) {
      if (!message) return undefined
      // The greeting is the first message.
      await prepare(message, room, 2)
      await getConnected()
      await shop.askDesk(message)
      return lineOf(message, true).key
    },
  })

  const stop = events.on<ChatMessage>('onService', message => {
    const { form } = message
    to_id = form.id
    if (form.name) style({ title: form.name })
    if (message.message?.type === 'end') return toast(String(message.message.content))
    const line = lineOf(message, false)
    room.hear({ ...line, avatar: line.avatar || LOGO })
  })
  let isGone = false
  onUnload(() => {
    stop()
    isGone = true
  })
  void chat.ready().then(() => {
    if (!isGone) void inBackground(() => shop.greetDesk({ id: 1, type: 'service', form_id: session.vuex_user.id }))
  })

  const say = (message: Content) => void room.say(nextLine(message, { type: 'service', to_id }))
  return { room, say }
}
