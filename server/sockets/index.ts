import type { WebSocket } from 'ws'
import { handleChatFrame } from './chat'
import type { ChatFrameToServer } from './chat-frames'
import type { RaceFrameToServer } from './race-frames'
import { handleRaceFrame } from './races'

/**
 * Handles a connection of the app. The chat and the races share one address, so each frame says to which it belongs.
 */
export function handleSocket(socket: WebSocket) {
  // Without this, a frame that is too large or broken would end the server, and not only its connection.
  socket.on('error', console.error)
  socket.on('message', text => {
    try {
      const frame = JSON.parse(String(text)) as ChatFrameToServer | RaceFrameToServer
      if ('module' in frame) handleRaceFrame(socket, frame)
      else if (frame.classAndAction.startsWith('Chat::')) handleChatFrame(socket, frame)
      else console.warn(`Nobody answers ${frame.classAndAction}`)
    } catch (error) {
      console.error(error)
    }
  })
}
