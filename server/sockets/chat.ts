import type { WebSocket } from 'ws'
import { noticeSenders, noticesOf } from '../data/people/notices'
import { unixSeconds } from '../data/dates'
import { people, type Person } from '../data/people/people'
import { supportSenders } from '../data/shop/support'
import { answerOf, isShopkeeper, shopChat, storeMessage } from '../data/shop/shop-chats'
import type { ChatFrameToApp, ChatFrameToServer, ChatMessage } from './chat-frames'

/** By connection: the user who has signed in on it. */
const usersBySocket = new Map<WebSocket, Person>()
/** Users who have been told about their unread notices. */
const notifiedUsers = new Set<Person>()

const sendFrame = (socket: WebSocket, frame: ChatFrameToApp) => socket.send(JSON.stringify(frame))
const socketsOf = (id: number) => [...usersBySocket].filter(([, person]) => person.id === id).map(([socket]) => socket)
const now = () => unixSeconds(new Date())

export function handleChatFrame(socket: WebSocket, frame: ChatFrameToServer) {
  if (frame.classAndAction === 'Chat::connect') {
    const { token, client_id } = frame.data
    const person = people.find(person => person.token === token)
    if (!person) return socket.close()
    usersBySocket.set(socket, person)
    socket.on('close', () => usersBySocket.delete(socket))
    sendFrame(socket, { client_id: client_id || crypto.randomUUID() })
    if (!notifiedUsers.has(person)) announceNotice(socket, person)
    return
  }

  const sender = usersBySocket.get(socket)
  if (!sender) return
  const { id, avatar, nickname: name } = sender
  const message: ChatMessage = { ...frame.data, form: { id, avatar, name } }
  sendFrame(socket, { taken: { id: message.id, to_id: message.to_id } })
  const isSame = ({ form, id, createtime }: ChatMessage) =>
    form.id === sender.id && id === message.id && createtime === message.createtime
  if (shopChat(id, message.to_id).some(isSame)) return
  storeMessage(message)
  const others = socketsOf(message.to_id)
  const own = socketsOf(id).filter(other => other !== socket)
  for (const other of new Set([...others, ...own])) sendFrame(other, { message })
  if (!others.length && isShopkeeper(message.to_id)) setTimeout(() => sendShopReply(message), 1200)
}

function announceNotice(socket: WebSocket, person: Person) {
  notifiedUsers.add(person)
  const notice = noticesOf(person.id).find(({ isRead }) => !isRead)
  if (notice) tellNotice(socket, person.id, notice.title)
}

function tellNotice(socket: WebSocket, to_id: number, text: string) {
  const form = { id: 0, avatar: '', name: '系统通知' }
  sendFrame(socket, { message: { id: 1, type: 'system', to_id, form, msg: { type: 'text', text }, createtime: now() } })
}
noticeSenders.push((person, title) => socketsOf(person).forEach(socket => tellNotice(socket, person, title)))

supportSenders.push((person, message) => socketsOf(person).forEach(socket => sendFrame(socket, { message })))

/** Sends the automatic reply of a shop whose keeper is offline. */
function sendShopReply(asked: ChatMessage) {
  const message = answerOf(asked)
  if (!message) return
  storeMessage(message)
  socketsOf(message.to_id).forEach(socket => sendFrame(socket, { message }))
}
