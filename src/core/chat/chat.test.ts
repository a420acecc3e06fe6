import { beforeEach, expect, test, vi } from 'vitest'
import { events } from '@/platform/events'
import { clearStorage, readStorage } from '@/platform/storage'
import { chat, type Conversation } from './chat'
import { readChat, type ChatMessage } from './chat-history'
import { systemRedDot } from './red-dot'
import { startSession } from '../session/session'
// The app loads this module with the first message. On a busy machine, that would take longer than a test waits.
import '../shop/announce'

/** Stands in for the chat server, the dialogs and the shop. */
const line = vi.hoisted(() => ({
  heard: [] as string[],
  app: {} as { open(): void; message(text: string): void; lost(): void },
  toast: vi.fn(),
  talks: vi.fn(),
  hurry: vi.fn(),
  connectSocket(_url: string, app: typeof line.app) {
    line.app = app
    return { send: (text: string) => line.heard.push(text), hurry: line.hurry, close: () => app.lost() }
  },
}))
vi.mock('@/platform/socket', () => line)
vi.mock('@/platform/dialogs', () => line)
vi.mock('../api/shop', () => ({ shop: line }))

const say = (frame: object) => line.app.message(JSON.stringify(frame))
function answer() {
  line.app.open()
  say({ client_id: 'phone-1' })
}

const message = (change: Partial<ChatMessage> = {}): ChatMessage => ({
  id: 1,
  type: 'chat',
  to_id: 5,
  form: { id: 7, avatar: '', name: '跑鞋铺' },
  message: { type: 'text', content: { text: '<b>在吗</b>' } },
  createtime: 100,
  ...change,
})
const shop: Conversation = { id: 3, user_id: 7, name: '跑鞋铺', avatar: '', content: '', count: 0, createtime: 0 }

beforeEach(() => {
  vi.useFakeTimers()
  chat.close()
  clearStorage()
  line.heard = []
  vi.clearAllMocks()
  chat.state.list = []
  startSession({ id: 5 }, 'mine')
})

test('sends a message that the user wrote offline as soon as the chat server is connected', async () => {
  const sent = () => line.heard.filter(text => text.includes('Chat::send')).length
  const isOut = chat.send(message({ to_id: 7 }))
  chat.start()
  line.app.open()
  expect(sent()).toBe(0)
  answer()
  expect(sent()).toBe(1)
  expect(readStorage('fenwshop:chat_client_id')).toBe('phone-1')
  expect(readChat(7)).toBeUndefined()
  say({ taken: { id: 1, to_id: 7 } })
  expect(await isOut).toBe(true)
  expect(readChat(7)).toHaveLength(1)

  line.app.lost()
  void chat.send(message({ to_id: 7 }))
  startSession({ id: 6 }, 'theirs')
  answer()
  expect(sent()).toBe(1)
})

test("resends a message after a lost connection if the chat server hasn't confirmed it", async () => {
  const sent = () => line.heard.filter(text => text.includes('Chat::send'))
  chat.start()
  answer()
  const isOut = chat.send(message({ to_id: 7 }))
  line.app.lost()
  answer()
  expect(sent()).toHaveLength(2)
  expect(sent()[0]).toBe(sent()[1])
  vi.advanceTimersByTime(20_000)
  expect(await isOut).toBe(false)

  line.app.lost()
  void chat.send(message({ to_id: 7 }))
  expect(line.hurry).toHaveBeenCalledOnce()
})

test('stores a new message, counts it as unread and announces it', async () => {
  const heard = vi.fn()
  events.on('onChat', heard)
  chat.start()
  answer()
  chat.state.list = [{ ...shop, user_id: 8 }, shop]

  say({ message: message() })
  expect(chat.state.list[0]).toMatchObject({ user_id: 7, count: 1, content: '&#60;b&#62;在吗&#60;/b&#62;' })
  expect(readChat(7)).toHaveLength(1)
  expect(heard).toHaveBeenCalledWith(message())
  await vi.waitFor(() => expect(line.toast).toHaveBeenCalledOnce())

  chat.setIschat({ notice: false })
  say({ message: message({ message: { type: 'img', content: { url: '/a.png' } } }) })
  expect(chat.state.list[0]).toMatchObject({ count: 2, content: '[图片]' })
  await import('../shop/announce')
  expect(line.toast).toHaveBeenCalledOnce()

  chat.update({ type: 'del', id: 7 })
  expect(chat.state.list[0].count).toBe(0)
})

test("stores the user's own messages from another phone without announcing them", async () => {
  chat.start()
  answer()
  chat.state.list = [
    { ...shop, user_id: 8 },
    { ...shop, count: 2 },
  ]
  for (const other of ['phone', 'tab'])
    say({ other, message: message({ form: { id: 5, avatar: '', name: '' }, to_id: 7 }) })
  expect(chat.state.list[0]).toMatchObject({ user_id: 7, count: 0 })
  expect(readChat(7)).toHaveLength(1)
  await import('../shop/announce')
  expect(line.toast).not.toHaveBeenCalled()
})

test('hides a removed chat until a new message arrives in it', async () => {
  const listed = () => chat.state.list.map(({ user_id }) => user_id)
  const other = { ...shop, user_id: 8 }
  line.talks.mockResolvedValue([shop, other])
  await chat.load()
  chat.empty()
  await chat.load()
  expect(listed()).toEqual([])

  line.talks.mockResolvedValue([{ ...shop, createtime: 100 }, other])
  chat.start()
  answer()
  say({ message: message() })
  await vi.waitFor(() => expect(listed()).toEqual([7]))
})

test('shows a red dot when a system message arrives', () => {
  const heard = vi.fn()
  events.on('onService', heard)
  chat.start()
  answer()
  say({ message: message({ type: 'system', message: undefined, msg: { type: 'text', text: '封路通知' } }) })
  expect(systemRedDot.value).toBe(true)

  say({ message: message({ type: 'service', form: { id: 93, avatar: '', name: '智能小蜜' } }) })
  expect(heard).toHaveBeenCalledOnce()
  expect(readChat(93)).toBeUndefined()
})

test.each(['pong', 'null', '7', '[]', '{}', '{"message":"在吗"}', '{"message":{"form":"7"}}', '{"taken":null}'])(
  'ignores an unknown or invalid message from the server: %s',
  async frame => {
    const heard = vi.fn()
    events.on('onChat', heard)
    chat.start()
    answer()
    line.app.message(frame)
    await Promise.resolve()
    expect([heard.mock.calls, readStorage('fenwshop:chat_client_id')]).toEqual([[], 'phone-1'])
  },
)
