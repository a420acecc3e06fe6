import { readStorage, storageInfo, writeStorage } from '@/platform/storage'
import type { ChatMessage } from '../../../server/sockets/chat-frames'
import { config } from '../config'
import { isRecord, parseList } from '../api/records'

export type { ChatMessage }

/** Defaults for fields that a message lacks. */
export const messageDefaults: ChatMessage = {
  id: 0,
  type: 'chat',
  to_id: 0,
  form: { id: 0, avatar: '', name: '' },
  createtime: 0,
}

const MESSAGES_PER_CHAT = 97

const keyOf = (peer: number | string) => `fenwchat:message_${peer}`

/** Stored messages of the chat with a user, the oldest first; undefined if this phone has none. */
export function readChat(peer: number | string) {
  const kept = readStorage<ChatMessage[]>(keyOf(peer))
  return Array.isArray(kept) ? parseList(kept, messageDefaults) : undefined
}

/** Stores a message in its chat, unless another tab of the browser has already done so. */
export function storeChatMessage(message: ChatMessage, kind?: 'send') {
  const peer = kind === 'send' ? message.to_id : message.form.id
  const kept = readChat(peer) ?? []
  const { id, form, createtime } = message
  const isFiled = kept.some(other => other.id === id && other.form.id === form.id && other.createtime === createtime)
  if (!isFiled) writeStorage(keyOf(peer), [...kept, message].slice(-MESSAGES_PER_CHAT))
  return message
}

const UNSENT_PREFIX = 'unsent:'
/** Storage key of a chat's messages that the server doesn't have yet. */
export const unsentKey = (writer: number | undefined, chat: string) => `${UNSENT_PREFIX}${writer}-${chat}`
export const unsentChatKeys = () => storageInfo().keys.filter(key => key.startsWith(UNSENT_PREFIX))

const TYPE_BY_TAG = { img: 'img', audio: 'voice', video: 'video' }

/** Returns type and content of a text: `img[/uploads/a.png]` is a picture, but `face[微笑]` is an emoji inside a text. */
export function parseContent(text: string) {
  if (!/face\[[^\s[\]]+\]/.test(text)) {
    for (const [tag, type] of Object.entries(TYPE_BY_TAG)) {
      const path = text.match(new RegExp(`${tag}\\[(\\S+)\\]`))?.[1]
      const url = config.cdnurl + path
      if (path) return { type, content: type === 'img' ? { url, w: 100, h: 100 } : { url } }
    }
  }
  return { type: 'text', content: { text } }
}

/**
 * Returns type and content of a message. Its text may stand for a picture or a recording. Emoji lose their tag:
 * `face[微笑]` becomes `[微笑]`.
 */
export function bodyOf({ message }: ChatMessage) {
  const text = isRecord(message?.content) ? message.content.text : undefined
  if (message?.type !== 'text' || typeof text !== 'string') return message
  const body = parseContent(text)
  return body.type === 'text' ? { type: 'text', content: { text: text.replace(/\bface(?=\[)/g, '') } } : body
}
