import type { WebSocket } from 'ws'
import { follow, runnersOf, type Runner } from '../world/raceday/runners'
import type { RaceFrameToApp, RaceFrameToServer } from './race-frames'

interface Greeted {
  client_id: string
  runner?: Runner
}
const greeted = new WeakMap<WebSocket, Greeted>()

/** Such as 5'30''. */
const secondsOf = (pace: string) => {
  const [, minutes = 0, seconds = 0] = /^(\d+)'(\d+)''$/.exec(pace) ?? []
  return Number(minutes) * 60 + Number(seconds)
}

/** Hears how far a runner is, and answers how long they have been on the way. Nobody speaks for who has not greeted here. */
export function followRace(socket: WebSocket, frame: RaceFrameToServer) {
  const { player_id, user_id = 0 } = frame.data
  const runner = runnersOf(Number(user_id)).find(({ entry }) => entry.id === Number(player_id))
  const { client_id } = greeted.get(socket) ?? { client_id: crypto.randomUUID() }
  if (frame.classAndAction === 'Websocket::connect') {
    greeted.set(socket, { client_id, runner })
    if (runner) follow(runner, 0)
  } else {
    if (!greeted.has(socket) || greeted.get(socket)!.runner !== runner) return
    const { distance, consume, speed } = frame.data
    if (runner) follow(runner, Number(distance), { kcal: Number(consume) || 0, pace: secondsOf(speed) })
  }

  const answer: RaceFrameToApp = { client_id }
  if (runner?.started) {
    const seconds = Math.floor((Number(runner.finished ?? new Date()) - Number(runner.started)) / 1000)
    answer.data = {
      time: { hour: Math.floor(seconds / 3600), minute: Math.floor(seconds / 60) % 60, second: seconds % 60 },
    }
  }
  socket.send(JSON.stringify(answer))
}
