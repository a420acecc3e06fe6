import type { WebSocket } from 'ws'
import { chat } from './chat'
import type { ChatFrameToServer } from './chat-frames'
import type { RaceFrameToServer } from './race-frames'
import { followRace } from './races'

/** Whoever speaks says in `classAndAction` what about: one address serves them all. */
export function talk(socket: WebSocket) {
  // A frame that is too large or broken ends its connection, and not the server.
  socket.on('error', console.error)
  socket.on('message', text => {
    try {
      const frame = JSON.parse(String(text)) as ChatFrameToServer | RaceFrameToServer
      if ('module' in frame) followRace(socket, frame)
      else if (frame.classAndAction.startsWith('Chat::')) chat(socket, frame)
      else console.warn(`Nobody answers ${frame.classAndAction}`)
    } catch (error) {
      console.error(error)
    }
  })
}
