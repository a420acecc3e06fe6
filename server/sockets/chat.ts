import type { WebSocket } from 'ws'
import { messengers, noticesOf } from '../world/people/notices'
import { seconds } from '../world/dates'
import { people, type Person } from '../world/people/people'
import { deskLines } from '../world/shop/desk'
import { answerOf, fileTalk, isShopkeeper, shopTalk } from '../world/shop/shop-talks'
import type { ChatFrameToApp, ChatFrameToServer, ChatMessage } from './chat-frames'

/** Who is on the line, and who has heard what waits for them. */
const lines = new Map<WebSocket, Person>()
const informed = new Set<Person>()

const tell = (socket: WebSocket, frame: ChatFrameToApp) => socket.send(JSON.stringify(frame))
const linesOf = (id: number) => [...lines].filter(([, person]) => person.id === id).map(([socket]) => socket)
const now = () => seconds(new Date())

export function chat(socket: WebSocket, frame: ChatFrameToServer) {
  if (frame.classAndAction === 'Chat::connect') {
    const { token, client_id } = frame.data
    const person = people.find(person => person.token === token)
    if (!person) return socket.close()
    lines.set(socket, person)
    socket.on('close', () => lines.delete(socket))
    tell(socket, { client_id: client_id || crypto.randomUUID() })
    if (!informed.has(person)) inform(socket, person)
    return
  }

  const sender = lines.get(socket)
  if (!sender) return
  const { id, avatar, nickname: name } = sender
  const message: ChatMessage = { ...frame.data, form: { id, avatar, name } }
  tell(socket, { taken: { id: message.id, to_id: message.to_id } })
  const isSame = ({ form, id, createtime }: ChatMessage) =>
    form.id === sender.id && id === message.id && createtime === message.createtime
  if (shopTalk(id, message.to_id).some(isSame)) return
  fileTalk(message)
  const others = linesOf(message.to_id)
  const own = linesOf(id).filter(other => other !== socket)
  for (const other of new Set([...others, ...own])) tell(other, { message })
  if (!others.length && isShopkeeper(message.to_id)) setTimeout(() => answer(message), 1200)
}

function inform(socket: WebSocket, person: Person) {
  informed.add(person)
  // What is announced has to be found behind the bell.
  const notice = noticesOf(person.id).find(({ isRead }) => !isRead)
  if (notice) tellNotice(socket, person.id, notice.title)
}

function tellNotice(socket: WebSocket, to_id: number, text: string) {
  const form = { id: 0, avatar: '', name: '系统通知' }
  tell(socket, { message: { id: 1, type: 'system', to_id, form, msg: { type: 'text', text }, createtime: now() } })
}
messengers.push((person, title) => linesOf(person).forEach(socket => tellNotice(socket, person, title)))

deskLines.push((person, message) => linesOf(person).forEach(socket => tell(socket, { message })))

/** Who answers for a shop is never away for long. */
function answer(asked: ChatMessage) {
  const message = answerOf(asked)
  if (!message) return
  fileTalk(message)
  linesOf(message.to_id).forEach(socket => tell(socket, { message }))
}
