import type { WebSocket } from 'ws'
import { people } from '../data/people/people'
import { updateRunner, runnersOf, type Runner } from '../data/raceday/runners'
import type { RaceFrameToApp, RaceFrameToServer } from './race-frames'

interface RaceConnection {
  client_id: string
  runner?: Runner
}
const raceConnections = new WeakMap<WebSocket, RaceConnection>()

function identifyRunner(socket: WebSocket, { player_id, token }: { player_id: number | string; token: string }) {
  const person = people.find(person => person.token === token)
  const runner = person && runnersOf(person.id).find(({ entry }) => entry.id === Number(player_id))
  const known: RaceConnection = { client_id: raceConnections.get(socket)?.client_id ?? crypto.randomUUID(), runner }
  raceConnections.set(socket, known)
  return known
}

/** Seconds of a pace such as 5'30''. */
const secondsOf = (pace: string) => {
  const [, minutes = 0, seconds = 0] = /^(\d+)'(\d+)''$/.exec(pace) ?? []
  return Number(minutes) * 60 + Number(seconds)
}

/**
 * Records how far a runner is, and replies with their time since the start. The ids of runners are easy to guess, so
 * only a connection that began with the runner's own session may report.
 */
export function handleRaceFrame(socket: WebSocket, frame: RaceFrameToServer) {
  const { client_id, runner } =
    frame.classAndAction === 'Websocket::connect'
      ? identifyRunner(socket, frame.data)
      : (raceConnections.get(socket) ?? {})
  if (!client_id) return
  if (frame.classAndAction === 'Websocket::connect') {
    if (runner) updateRunner(runner, 0)
  } else {
    if (runner?.entry.id !== Number(frame.data.player_id)) return
    const { distance, consume, speed } = frame.data
    if (runner) updateRunner(runner, Number(distance), { kcal: Number(consume) || 0, pace: secondsOf(speed) })
  }

  const answer: RaceFrameToApp = { client_id }
  if (runner?.started) {
    const seconds = Math.floor((Number(runner.finished ?? new Date()) - Number(runner.started)) / 1000)
    answer.data = {
      time: { hour: Math.floor(seconds / 3600), minute: Math.floor(seconds / 60) % 60, second: seconds % 60 },
      finished: !!runner.finished,
    }
  }
  socket.send(JSON.stringify(answer))
}
