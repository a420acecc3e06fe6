import { once } from 'node:events'
import { connect } from 'node:net'
import { expect, test } from 'vitest'
import { startServer } from './server'

const UPGRADE_REQUEST = [
  'GET /socket HTTP/1.1',
  'Host: city',
  'Connection: Upgrade',
  'Upgrade: websocket',
  'Sec-WebSocket-Key: x3JJHMbDL1EzLkh9GBhXDw==',
  'Sec-WebSocket-Version: 13',
]

test('the mock server survives clients that drop the connection while a WebSocket opens', async () => {
  const { address, stop } = await startServer()
  const { hostname, port } = new URL(address)
  for (let time = 0; time < 5; time++) {
    const socket = connect(Number(port), hostname)
    await once(socket, 'connect')
    socket.write(`${UPGRADE_REQUEST.join('\r\n')}\r\n\r\n`, () => socket.resetAndDestroy())
    await once(socket, 'close')
  }
  expect((await fetch(`${address}/map/tips`)).status).toBe(200)
  await stop()
})
