import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createInterface } from 'node:readline'
import { buildServers } from './build'

/** Starts a mock server with its own data. It also serves the built app. */
export async function startServer(dist = process.env.DIST) {
  const server = spawn(process.execPath, [(process.env.SERVERS ??= buildServers())], {
    env: { ...process.env, DIST: dist, PORT: '0', NODE_ENV: 'production' },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  process.on('exit', () => server.kill())
  const lines = createInterface(server.stdout)
  for await (const line of lines) {
    const [address] = /http:\S+/.exec(line) ?? []
    if (address) return { address, servers: address, flags: [], stop: () => (server.kill(), once(server, 'exit')) }
  }
  throw new Error('The server did not start.')
}
