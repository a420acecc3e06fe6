import { readStorage, storageInfo, writeStorage } from '@/platform/storage'
import type { ChatMessage } from '../../server/sockets/chat-frames'
import { config } from './config'
import { isRecord, takeList } from './records'

export type { ChatMessage }

/** What a message is filled up with that says less. */
export const blankMessage: ChatMessage = {
  id: 0,
  type: 'chat',
  to_id: 0,
  form: { id: 0, avatar: '', name: '' },
  createtime: 0,
}

const KEPT = 97

const keyOf = (peer: number | string) => `fenwchat:message_${peer}`

/** What was said with somebody, the oldest first; nothing when this phone knows of no talk with them. */
export function readChat(peer: number | string) {
  const kept = readStorage<ChatMessage[]>(keyOf(peer))
  return Array.isArray(kept) ? takeList(kept, blankMessage) : undefined
}

/** Files a message with the talk that it belongs to. Another tab of the browser may have done so. */
export function setChat(message: ChatMessage, kind?: 'send') {
  const peer = kind === 'send' ? message.to_id : message.form.id
  const kept = readChat(peer) ?? []
  const { id, form, createtime } = message
  const isFiled = kept.some(other => other.id === id && other.form.id === form.id && other.createtime === createtime)
  if (!isFiled) writeStorage(keyOf(peer), [...kept, message].slice(-KEPT))
  return message
}

const UNSENT = 'unsent:'
/** What somebody wrote in a talk and no server has yet. */
export const unsentKey = (writer: number | undefined, talk: string) => `${UNSENT}${writer}-${talk}`
export const unsentTalks = () => storageInfo().keys.filter(key => key.startsWith(UNSENT))

const MEDIA = { img: 'img', audio: 'voice', video: 'video' }

/** Tells from its text what a message is: `img[/uploads/a.png]` is a picture, `face[微笑]` stands inside a text. */
export function setContent(text: string) {
  if (!/face\[[^\s[\]]+\]/.test(text)) {
    for (const [tag, type] of Object.entries(MEDIA)) {
      const path = text.match(new RegExp(`${tag}\\[(\\S+)\\]`))?.[1]
      const url = config.cdnurl + path
      if (path) return { type, content: type === 'img' ? { url, w: 100, h: 100 } : { url } }
    }
  }
  return { type: 'text', content: { text } }
}

/** What a message says: its text may stand for a picture or a recording, and names emoji with a tag that nobody reads. */
export function bodyOf({ message }: ChatMessage) {
  const text = isRecord(message?.content) ? message.content.text : undefined
  if (message?.type !== 'text' || typeof text !== 'string') return message
  const body = setContent(text)
  return body.type === 'text' ? { type: 'text', content: { text: text.replace(/\bface(?=\[)/g, '') } } : body
}
