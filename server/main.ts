import { createServer } from 'node:http'
import { getRequestListener } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono, type Context } from 'hono'
import { compress } from 'hono/compress'
import { WebSocketServer } from 'ws'
import { inDays } from './data/dates'

/**
 * Runs the app and the mock server on one port. Both run from their sources or, if DIST names the folder of a built
 * app, from their builds.
 */
const { DIST } = process.env
const port = Number(process.env.PORT ?? 8080)
const host = process.env.HOST ?? '127.0.0.1'

const http = createServer()

// Vite loads the mock server, too: a changed endpoint works at once, without a restart that would lose what users did.
const vite = DIST
  ? undefined
  : await (await import('vite')).createServer({ server: { middlewareMode: true, hmr: { server: http } } })

/**
 * The sample data is made for the day on which the mock server starts: there is a race on that day and on the next.
 * After that, the mock server is loaded anew, as if it had been restarted.
 */
let dataLastsUntil = inDays(2)
function load(): Promise<typeof import('./index')> {
  if (!vite) return import('./index')
  if (new Date() >= dataLastsUntil) {
    dataLastsUntil = inDays(2)
    vite.environments.ssr.moduleGraph.invalidateAll()
    for (const client of sockets.clients) client.terminate()
  }
  return vite.ssrLoadModule('/server/index.ts') as Promise<typeof import('./index')>
}

const servers = getRequestListener(async request => {
  try {
    const { app } = await load()
    return await app.fetch(request)
  } catch (error) {
    if (error instanceof Error) vite?.ssrFixStacktrace(error)
    console.error(error)
    return new Response('服务器开小差了', { status: 500 })
  }
})

/** Lets browsers store files whose names change with their content, and the 15 MB of the pose detection. */
const onFound = (path: string, c: Context) => {
  if (/[\\/](assets|pose)[\\/]/.test(path)) c.header('cache-control', 'max-age=86400')
}

const page = vite
  ? vite.middlewares
  : getRequestListener(new Hono().use(compress()).use(serveStatic({ root: DIST, onFound })).fetch)

http.on('request', (request, response) => {
  const isForServers = /^\/+(addons|ai|api|h5|map|mls-form|pay|pedvia|share|sports|uploads|webim)\//i.test(
    request.url ?? '',
  )
  return isForServers ? servers(request, response) : page(request, response)
})

const sockets = new WebSocketServer({ noServer: true, maxPayload: 1 << 20 })
http.on('upgrade', (request, socket, head) => {
  // Without this, a connection that breaks off here would stop the server.
  socket.on('error', () => socket.destroy())
  if (request.url !== '/socket') {
    // Vite has sockets of its own, which it handles itself.
    if (!vite) socket.destroy()
    return
  }
  // The mock server is loaded first: a frame that arrives before `handleSocket` listens would be lost.
  load().then(
    ({ handleSocket }) => sockets.handleUpgrade(request, socket, head, handleSocket),
    error => {
      console.error(error)
      socket.destroy()
    },
  )
})

// Loads the mock server now, so that the first request needn't wait for it.
await load().catch(console.error)

http.on('error', (error: NodeJS.ErrnoException) => {
  if (error.code !== 'EADDRINUSE') throw error
  const another = process.platform === 'win32' ? '$env:PORT=8090; npm start' : 'PORT=8090 npm start'
  console.error(`Port ${port} is taken. Another one: ${another}`)
  process.exit(1)
})
http.listen(port, host, () => {
  // With PORT=0, the system has chosen a free port.
  const address = http.address()
  console.log(`http://${host}:${typeof address === 'object' ? address?.port : port}`)
})
