// @vitest-environment node
import type { WebSocket } from 'ws'
import { expect, it, vi } from 'vitest'
import { app } from './app'
import { handleChatFrame } from './sockets/chat'
import type { ChatMessage } from './sockets/chat-frames'
import { sampleUsers, type Person } from './data/people/people'

const { qing, gu } = sampleUsers
const headers = { 'content-type': 'application/json' }
const ask = async ({ token }: Person, path: string, fields?: object) => {
  const call = fields && { method: 'POST', body: JSON.stringify(fields) }
  return (await app.request(path, { headers: { ...headers, token }, ...call })).json()
}

it.each([
  ['invalid JSON', '轨迹'],
  ['an invalid time', [[{ lat: 31.2, lng: 122.9, time: '刚才' }]]],
  ['no position', [[{ time: 1_800_000_000 }]]],
])('refuses a track with %s', async (_, track) => {
  const coordinate = Buffer.from(JSON.stringify(track).replaceAll('"轨迹"', '轨迹')).toString('base64')
  const reply = await ask(qing, '/api/v2/Outdoor/saveCoordinateHistory', { activity_id: 7, time: 60, coordinate })
  expect(reply).toMatchObject({ success: false, msg: expect.stringContaining('不正确') })
})

it('after a message to a user who doesn’t exist, still lists the sender’s chats', async () => {
  const socket = { send: vi.fn(), on: vi.fn() } as unknown as WebSocket
  handleChatFrame(socket, { classAndAction: 'Chat::connect', data: { token: qing.token } })
  for (const to_id of [gu.id, 4_000_000]) {
    const message = { id: 1, type: 'chat', to_id, message: { type: 'text', content: { text: 7 } }, createtime: 100 }
    handleChatFrame(socket, { classAndAction: 'Chat::send', data: message as ChatMessage })
  }
  const listOf = async (person: Person) => (await ask(person, '/api/fenwshop/chat/list')).data as object[]
  expect(await listOf(gu)).toContainEqual(expect.objectContaining({ user_id: qing.id, content: '7' }))
  expect(await listOf(qing)).toContainEqual(expect.objectContaining({ user_id: gu.id }))
})

it('refuses an upload of 1 GB', async () => {
  const call = { method: 'POST', headers: { ...headers, 'content-length': `${2 ** 30}` }, body: '{}' }
  expect((await app.request('/api/Common/upload', call)).status).toBe(413)
})
