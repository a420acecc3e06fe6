import type { WebSocket } from 'ws'
import { follow, runnersOf } from '../world/raceday/runners'
import type { RaceFrameToApp, RaceFrameToServer } from './race-frames'

const ids = new WeakMap<WebSocket, string>()

/** Hears how far a runner is, and answers how long they have been on the way. */
export function followRace(socket: WebSocket, frame: RaceFrameToServer) {
  const { player_id, user_id = 0 } = frame.data
  const runner = runnersOf(Number(user_id)).find(({ entry }) => entry.id === Number(player_id))
  if (!runner) return
  if (frame.classAndAction === 'Websocket::connect') follow(runner, 0)
  else follow(runner, Number(frame.data.distance), Number(frame.data.consume) || 0)

  const client_id = ids.get(socket) ?? crypto.randomUUID()
  ids.set(socket, client_id)
  const answer: RaceFrameToApp = { client_id }
  if (runner.started) {
    const seconds = Math.floor((Number(runner.finished ?? new Date()) - Number(runner.started)) / 1000)
    answer.data = {
      time: { hour: Math.floor(seconds / 3600), minute: Math.floor(seconds / 60) % 60, second: seconds % 60 },
    }
  }
  socket.send(JSON.stringify(answer))
}
