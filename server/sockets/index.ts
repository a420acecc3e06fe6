import type { WebSocket } from 'ws'

export interface Connection {
  tell(frame: object): void
  closed(act: () => void): void
}
/** What the app's frames ask for, by their `classAndAction`. */
export type Talks = Record<string, (connection: Connection, data: never) => void>

const talks: Talks = {}

export function talk(socket: WebSocket) {
  const connection: Connection = {
    tell: frame => socket.send(JSON.stringify(frame)),
    closed: act => socket.on('close', act),
  }
  socket.on('message', text => {
    const { classAndAction, data } = JSON.parse(String(text)) as { classAndAction: string; data: never }
    talks[classAndAction]?.(connection, data)
  })
}
