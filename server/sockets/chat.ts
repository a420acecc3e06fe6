import type { WebSocket } from 'ws'
import { announcements } from '../world/content'
import { messengers } from '../world/notices'
import { seconds } from '../world/dates'
import { people, personOf, type Person } from '../world/people'
import type { ChatFrameToApp, ChatFrameToServer, ChatMessage } from './chat-frames'

/** Who is on the line, and who has heard today's notice. */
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
  const others = linesOf(message.to_id)
  others.forEach(other => tell(other, { message }))
  if (!others.length) setTimeout(() => answer(socket, message), 1200)
}

function inform(socket: WebSocket, person: Person) {
  informed.add(person)
  tellNotice(socket, person.id, announcements[0]?.title ?? '')
}

function tellNotice(socket: WebSocket, to_id: number, text: string) {
  const form = { id: 0, avatar: '', name: '系统通知' }
  tell(socket, { message: { id: 1, type: 'system', to_id, form, msg: { type: 'text', text }, createtime: now() } })
}
messengers.push((person, title) => linesOf(person).forEach(socket => tellNotice(socket, person, title)))

const ANSWERS = ['收到，我看一下。', '好，明早六点四十，望潮桥南见。', '可以，鞋子记得系紧。', '哈哈，先跑完再说。']

/** People of the sample data are never away for long. */
function answer(socket: WebSocket, { id, type, to_id, form }: ChatMessage) {
  const person = personOf(to_id)
  if (!person || !lines.has(socket)) return
  const text = ANSWERS[id % ANSWERS.length]!
  tell(socket, {
    message: {
      id: id + 1,
      type,
      to_id: form.id,
      form: { id: person.id, avatar: person.avatar, name: person.nickname },
      message: { type: 'text', content: { text } },
      createtime: now(),
    },
  })
}
