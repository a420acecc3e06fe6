import { reactive, watch } from 'vue'
import { events } from '@/platform/events'
import { parseJsonOrText } from '@/platform/http'
import { connectSocket, type Connection } from '@/platform/socket'
import { readStorage, writeStorage } from '@/platform/storage'
import type { ChatFrameToApp, ChatFrameToServer } from '../../../server/sockets/chat-frames'
import { shop } from '../api/shop'
import { inBackground } from '../api/failures'
import { messageDefaults, bodyOf, storeChatMessage, type ChatMessage } from './chat-history'
import { config } from '../config'
import { listOrEmpty, convertIdsToNumbers, parseRecord } from '../api/records'
import { systemRedDot } from './red-dot'
import { textToMarkup } from '../values/text-to-markup'
import { session } from '../session/session'
import { CLIENT_ID_KEY } from '../storage-keys'

/** A chat with a shop, as the list of chats shows it. */
export interface Conversation {
  /** The shop's own id. */
  id: number
  /** The user who speaks for the shop. */
  user_id: number
  name: string
  avatar: string
  /** The last message, as markup. */
  content: string | null
  /** Number of unread messages. */
  count: number
  createtime: number
}

type Change =
  | { type: 'send'; data: ChatMessage; shop: Pick<Conversation, 'id' | 'user_id' | 'name' | 'avatar'> }
  | { type: 'del'; id: number }

/** How long a message may take to be confirmed. This is long enough to replace a dead connection. */
const SEND_TIMEOUT_MS = 20_000

const state = reactive({
  list: [] as Conversation[],
  /** Whether `list` has been loaded. */
  isKnown: false,
  /** Whether new messages are announced. */
  notice: true,
  /** Number of new messages since the user last closed a chat. */
  number: 0,
})

let connection: Connection | undefined
/** Whether the server has replied to the first frame of this connection: only then can messages be sent. */
let isReady = false
let receivedCount = 0
let unconfirmedMessages: { token: string; message: ChatMessage; end(isOut: boolean): void }[] = []

/** By user id: the time of a removed chat's last message. Only a newer message brings the chat back. */
const removedConversations = new Map<number, number>()

// The next user must not see the chats of this one.
watch(
  () => session.vuex_token,
  () => {
    Object.assign(state, { list: [], isKnown: false })
    removedConversations.clear()
  },
)

/** Id of the user who answers for customer service. Chats with this user aren't listed. */
const SERVICE_USER_ID = 93
const isListed = ({ id, user_id }: Conversation) => !!id && Number(user_id) !== SERVICE_USER_ID

export const chat = {
  state,

  /** Connects to the chat server. If the connection breaks, connects again, until `close` is called. */
  start() {
    connection ??= connectSocket(config.socketurl, {
      open() {
        const client_id = readStorage<string>(CLIENT_ID_KEY)
        sendFrame({ classAndAction: 'Chat::connect', data: { token: session.vuex_token, client_id } })
      },
      message: handleFrame,
      lost: () => (isReady = false),
    })
  },

  close() {
    connection?.close()
    connection = undefined
  },

  /** Sends a message as soon as there is a connection. Resolves to whether the server has confirmed it. */
  send(message: ChatMessage) {
    return new Promise<boolean>(resolve => {
      const entry = { token: session.vuex_token, message, end }
      const timeout = setTimeout(end, SEND_TIMEOUT_MS, false)
      function end(isOut: boolean) {
        clearTimeout(timeout)
        unconfirmedMessages = unconfirmedMessages.filter(other => other !== entry)
        resolve(isOut)
      }
      unconfirmedMessages.push(entry)
      if (isReady) sendFrame({ classAndAction: 'Chat::send', data: message })
      else connection?.hurry()
    })
  },

  /** The chats that appear in the list of chats. */
  conversations: () => state.list.filter(isListed),

  /** Number of unread messages; undefined until the chats are loaded. */
  unread: () => (state.isKnown ? chat.conversations().reduce((sum, { count }) => sum + Number(count), 0) : undefined),

  /** Loads the chats. If a message arrives meanwhile, loads them again, as the reply may lack that message. */
  async load(): Promise<void> {
    const token = session.vuex_token
    const before = receivedCount
    const list = await listOrEmpty(shop.talks<Conversation[]>(), { count: 0 })
    if (token !== session.vuex_token) return
    if (before !== receivedCount) return chat.load()
    const isThere = ({ user_id, createtime }: Conversation) => removedConversations.get(user_id) !== Number(createtime)
    Object.assign(state, { list: list.filter(isThere), isKnown: true })
  },

  /** Loads the chats in the background; read them from `conversations`. */
  get: () => void inBackground(() => chat.load()),

  /**
   * Resolves once the chat server is connected. A request whose reply comes through the chat must wait for this, or the
   * reply gets lost.
   */
  ready: () =>
    new Promise<void>(resolve => {
      if (isReady) return resolve()
      const stop = events.on('onChatOpen', () => (stop(), resolve()))
    }),

  /** Updates the list of chats after the user has written to a shop or left a chat. */
  update(change: Change) {
    if (change.type === 'send') {
      const { data, shop } = change
      putFirst({ ...shop, content: preview(data), createtime: data.createtime, count: 0 })
    } else {
      const left = state.list.find(({ user_id }) => user_id === change.id)
      if (left) left.count = 0
    }
  },

  del(index: number, count = 1) {
    for (const { user_id, createtime } of state.list.splice(index, count))
      removedConversations.set(user_id, Number(createtime))
  },

  empty: () => chat.del(0, state.list.length),

  /** Turns the announcement of new messages on or off. It is off while a chat is open. */
  setIschat(change: { notice: boolean; number?: number }) {
    Object.assign(state, change)
  },

  closeRedDot() {
    systemRedDot.value = false
  },
}

const sendFrame = (frame: ChatFrameToServer) => connection?.send(JSON.stringify(frame))

/**
 * Handles a frame from the server: a message, a confirmation, or the start of a connection. Ignores others, such as
 * heartbeats.
 */
const handleFrame = (text: string) =>
  void inBackground(async () => {
    const frame = parseRecord(parseJsonOrText(text), {}) as Partial<ChatFrameToApp>
    convertIdsToNumbers(frame)
    if ('message' in frame) return receive(parseRecord(frame.message, messageDefaults))
    if ('taken' in frame) return confirm(parseRecord(frame.taken, { id: 0, to_id: 0 }))
    if (!('client_id' in frame)) return
    writeStorage(CLIENT_ID_KEY, frame.client_id)
    isReady = true
    sendWaiting()
    // The server doesn't repeat messages from before this connection: they have to be loaded.
    events.emit('onChatOpen')
    if (state.isKnown) chat.get()
  })

/** Sends unconfirmed messages again: the server ignores duplicates. Messages of an earlier user fail. */
function sendWaiting() {
  for (const { token, message, end } of unconfirmedMessages) {
    if (token === session.vuex_token) sendFrame({ classAndAction: 'Chat::send', data: message })
    else end(false)
  }
}

function confirm({ id, to_id }: Pick<ChatMessage, 'id' | 'to_id'>) {
  const entry = unconfirmedMessages.find(({ message }) => message.id === id && message.to_id === to_id)
  if (!entry) return
  storeChatMessage(entry.message, 'send')
  entry.end(true)
}

function receive(message: ChatMessage) {
  if (message.type === 'service') return events.emit('onService', message)
  // Whether the user wrote the message themselves, on another phone or in another tab.
  const isOwn = message.form.id === session.vuex_user.id
  storeChatMessage(message, isOwn ? 'send' : undefined)
  if (message.type === 'system') systemRedDot.value = true
  if (message.type === 'chat') void handleChatMessage(message, isOwn)
  events.emit('onChat', message)
}

async function handleChatMessage(message: ChatMessage, isOwn: boolean) {
  receivedCount++
  const conversation = () => state.list.find(({ user_id }) => user_id === (isOwn ? message.to_id : message.form.id))
  const known = conversation()
  if (known) {
    const count = isOwn ? 0 : known.count + 1
    putFirst({ ...known, content: preview(message), createtime: message.createtime, count })
  } else {
    // Loads the chats from the server, as the message doesn't say which shop it belongs to.
    await inBackground(chat.load)
  }
  if (isOwn || !state.notice) return
  state.number++
  const { announce } = await import('../shop/announce')
  announce((conversation() ?? message.form).name)
}

function putFirst(conversation: Conversation) {
  state.list = [conversation, ...state.list.filter(({ user_id }) => user_id !== conversation.user_id)]
}

const PREVIEWS: Partial<Record<string, string>> = {
  img: '[图片]',
  voice: '[语音]',
  video: '[视频]',
  goods: '[商品]',
  order: '[订单]',
}

function preview(message: ChatMessage) {
  const { type = '', content } = bodyOf(message) ?? {}
  const isText = typeof content === 'object' && content && 'text' in content
  return PREVIEWS[type] ?? (isText ? textToMarkup(String(content.text)) : '')
}
