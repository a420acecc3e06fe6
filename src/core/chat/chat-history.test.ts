import { beforeEach, expect, test } from 'vitest'
import { clearStorage, writeStorage } from '@/platform/storage'
import { readChat, storeChatMessage, parseContent, type ChatMessage } from './chat-history'
import { config } from '../config'

const from = (id: number, by = 7): ChatMessage => ({
  id,
  type: 'chat',
  to_id: 9,
  form: { id: by, avatar: '', name: '林小满' },
  createtime: 0,
})

beforeEach(clearStorage)

test('stores only the latest 97 messages of a chat, in order', () => {
  for (let id = 1; id <= 100; id++) storeChatMessage(from(id))
  expect(readChat(7)?.map(({ id }) => id)).toEqual(Array.from({ length: 97 }, (_, at) => at + 4))
})

test('stores sent and received messages in the same chat', () => {
  storeChatMessage(from(1, 5), 'send')
  storeChatMessage(from(2, 9))
  expect(readChat(9)).toHaveLength(2)
})

test('replaces a damaged chat in the storage when the next message arrives', () => {
  writeStorage('fenwchat:message_7', 'broken')
  expect(readChat(7)).toBeUndefined()
  storeChatMessage(from(1))
  expect(readChat(7)).toHaveLength(1)
})

test.each([
  ['你好', 'text', { text: '你好' }],
  ['img[/uploads/a.png]', 'img', { url: config.cdnurl + '/uploads/a.png', w: 100, h: 100 }],
  ['audio[/uploads/a.mp3]', 'voice', { url: config.cdnurl + '/uploads/a.mp3' }],
  ['video[/uploads/a.mp4]', 'video', { url: config.cdnurl + '/uploads/a.mp4' }],
  ['face[微笑]img[/uploads/a.png]', 'text', { text: 'face[微笑]img[/uploads/a.png]' }],
  ['img[]', 'text', { text: 'img[]' }],
])('recognises "%s" as a message of the type %s', (text, type, content) => {
  expect(parseContent(text)).toEqual({ type, content })
})
