import { expect, test } from 'vitest'
import type { ChatMessage } from '@/core/chat/chat-history'
import { config } from '@/core/config'
import { contentOf, toShownMessage } from './message'

const written = (type: string, content: unknown): ChatMessage => ({
  id: 1,
  type: 'chat',
  to_id: 1,
  form: { id: 2, avatar: '', name: '' },
  message: { type, content },
  createtime: 0,
})

test.each([
  ['text', { text: 12 }, { text: '12' }],
  ['text', {}, { text: '' }],
  ['img', { url: '/a.png' }, { url: '/a.png', w: 100, h: 100 }],
  ['text', { text: 'img[/a.png]' }, { url: config.cdnurl + '/a.png', w: 100, h: 100 }],
  ['text', { text: '好face[微笑]' }, { text: '好[微笑]' }],
  ['order', { id: '7', goods: [null] }, { id: 7, order_no: '', state: NaN, goods: [] }],
  ['text', null, undefined],
  ['constructor', {}, undefined],
])('reads a message of type %s with the content %j as %j', (type, content, read) => {
  const message = written(type, content)
  expect(contentOf(message)?.content).toEqual(read)
  expect(toShownMessage(message, false).user).toBe(2)
})
