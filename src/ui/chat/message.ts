import { bodyOf, type ChatMessage } from '@/core/chat/chat-history'
import { isRecord } from '@/core/api/records'
import { session } from '@/core/session/session'
import { uploadTo } from '@/core/content/uploads'
import { fileAddress } from '@/platform/files'
import type { ChatRoom, ShownMessage } from './chat-room'

/** What a message says, by its type. */
export interface ContentByType {
  text: { text: string }
  img: { url: string; w: number; h: number }
  /** `length` in seconds. */
  voice: { url: string; length: number }
  video: { url: string }
  goods: { id: number; image: string; price: number | string; title: string }
  order: { id: number; order_no: string; state: number; goods: OrderedGoods[] }
}
export interface OrderedGoods {
  image: string
  title: string
  price: number | string
  number: number
  /** The chosen variant of the goods, in words. */
  difference: string
  refund_status: number
}
export type MessageBody = {
  [Type in keyof ContentByType]: { type: Type; content: ContentByType[Type] }
}[keyof ContentByType]

/** What chats call the states of an order. The first text is for state 1. */
export const ORDER_STATES = ['等待您付款', '付款成功', '待收货', '待评论', '退款订单', '订单已完成', '交易关闭']

const textOf = (value: unknown) => (typeof value === 'object' ? '' : String(value ?? ''))

/**
 * By type: how to read the content of a message. Another phone has written it, so whatever is wrong in it must not
 * break the chat.
 */
const READERS: { [Type in keyof ContentByType]: (content: Record<string, unknown>) => ContentByType[Type] } = {
  text: ({ text }) => ({ text: textOf(text) }),
  img: ({ url, w, h }) => ({ url: textOf(url), w: Number(w) || 100, h: Number(h) || 100 }),
  voice: ({ url, length }) => ({ url: textOf(url), length: Number(length) || 0 }),
  video: ({ url }) => ({ url: textOf(url) }),
  goods: ({ id, image, price, title }) => ({
    id: Number(id),
    image: textOf(image),
    price: textOf(price),
    title: textOf(title),
  }),
  order: ({ id, order_no, state, goods }) => ({
    id: Number(id),
    order_no: textOf(order_no),
    state: Number(state),
    goods: (Array.isArray(goods) ? goods : []).filter(isRecord) as object[] as OrderedGoods[],
  }),
}
const isKind = (type: string): type is keyof ContentByType => Object.hasOwn(READERS, type)

/** The content of a message; undefined if the app doesn't know its type or can't read it. */
export function contentOf(message: ChatMessage) {
  const { type = '', content } = bodyOf(message) ?? {}
  if (!isKind(type) || !isRecord(content)) return undefined
  return { type, content: READERS[type](content) } as MessageBody
}

function wordsOf({ type, content }: MessageBody) {
  if (type === 'text') return content.text
  return type === 'voice' ? `${content.length}秒语音` : type
}

/**
 * Makes a `ShownMessage` from a message. The message's `id` alone is no key: each phone counts the messages of a chat
 * by itself, even if two phones belong to one user.
 */
export function toShownMessage(
  message: ChatMessage,
  isOwn: boolean,
): ShownMessage & { key: string; message: ChatMessage } {
  const said = contentOf(message)
  const text = said ? wordsOf(said) : ''
  // The sender. May be missing in a notice that a message was withdrawn.
  const { id, avatar } = { ...message.form }
  return { key: `${id}-${message.id}-${text}`, isOwn, user: id, avatar, text, message }
}

/** Makes a `ShownMessage` from what the user says next. The message gets its number when it is sent. */
export function newShownMessage(
  message: MessageBody,
  { type, to_id }: Pick<ChatMessage, 'type' | 'to_id'>,
): ShownMessage {
  const { id = 0, avatar = '', nickname: name = '' } = session.vuex_user
  const { key, ...line } = toShownMessage(
    { id: 0, type, to_id, form: { id, avatar, name }, message, createtime: unixTime() },
    true,
  )
  return line
}

const unixTime = () => Math.floor(Date.now() / 1000)

/**
 * Prepares a message for sending: uploads its file, and gives it the next number in the chat, or `first` in an empty
 * chat. If the chat's numbers aren't known yet, the message gets the present time in seconds, which is higher than all
 * of them.
 */
export async function prepareMessage({ message }: ShownMessage, room: ChatRoom, first = 1) {
  if (!message) return
  await storeFile(message)
  const createtime = unixTime()
  const isKnown = room.complete || room.lines.some(({ key }) => key)
  // Other failed messages keep their numbers, as they may have arrived.
  const numbers = room.lines.map(({ message: other }) => (other && other !== message ? other.id : 0))
  // The latest message need not have the highest number: both sides may have written at the same time.
  Object.assign(message, { id: Math.max(isKnown ? first - 1 : createtime, ...numbers) + 1, createtime })
}

/** Uploads a picture or a recording that is still only on the phone. */
async function storeFile({ message }: ChatMessage) {
  const content = message?.content as Partial<ContentByType['img']> | undefined
  if (content?.url?.startsWith('file:')) content.url = (await uploadTo('shop')(content.url)).fullurl
}

/** Makes a message from a picked picture. Undefined if the phone can't show the picture. */
export async function createPictureMessage(path: string): Promise<MessageBody | undefined> {
  const picture = new Image()
  picture.src = await fileAddress(path)
  await picture.decode().catch(() => {})
  if (!picture.naturalWidth) return undefined
  return { type: 'img', content: { url: path, w: picture.naturalWidth, h: picture.naturalHeight } }
}
