// @vitest-environment node
import { once } from 'node:events'
import type { AddressInfo } from 'node:net'
import { expect, it, vi } from 'vitest'
import { WebSocket, WebSocketServer } from 'ws'
import { handleSocket } from '.'

it('closes the connection without a crash if a WebSocket frame is too large', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const server = new WebSocketServer({ port: 0, maxPayload: 10 }).on('connection', handleSocket)
  await once(server, 'listening')
  const socket = new WebSocket(`ws://127.0.0.1:${(server.address() as AddressInfo).port}`)
  await once(socket, 'open')
  socket.send('more than ten')
  expect(await once(socket, 'close')).toContain(1009)
  server.close()
})
