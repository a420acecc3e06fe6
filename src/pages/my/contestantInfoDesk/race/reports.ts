import { config } from '@/core/config'
import { raceFrameHeader } from '@/core/raceday/race-finishes'
import { isRecord } from '@/core/api/records'
import { session } from '@/core/session/session'
import { connectSocket } from '@/platform/socket'
import type { RaceFrameToServer, RaceReport, RunnerIds } from '../../../../../server/sockets/race-frames'
import { whileShown } from './shown'

export type ReportedFigures = Omit<RaceReport, keyof RunnerIds | 'client_id'>

interface Reporter {
  /** Seconds between two reports. */
  every: number
  runner(): RunnerIds
  /** The figures to report; undefined once the race has ended for the runner. */
  figures(): ReportedFigures | undefined
  connected(): void
  timed(time: object): void
  /** Called when the servers say that the runner has finished. */
  finished(): void
}

/**
 * Reports the runner's figures to the race server while the calling page or sub-window shows, and receives the race
 * time.
 */
export function useRaceReporting({ every, runner, figures, connected, timed, finished }: Reporter) {
  let client_id: string | undefined

  function onSocketMessage(text: string) {
    let reply: unknown
    try {
      reply = JSON.parse(text)
    } catch {
      return
    }
    if (!isRecord(reply)) return
    if (reply.client_id) client_id = String(reply.client_id)
    if (!isRecord(reply.data)) return
    if (isRecord(reply.data.time)) timed(reply.data.time)
    if (reply.data.finished === true) finished()
  }

  function sendData() {
    let timer: ReturnType<typeof setInterval> | undefined
    const tell = (frame: RaceFrameToServer) => connection.send(JSON.stringify(frame))
    function sendReport() {
      const now = figures()
      if (now) tell({ ...raceFrameHeader('Websocket::match'), data: { ...runner(), client_id, ...now } })
      else connection.close()
    }
    const connection = connectSocket(config.socketurl, {
      open() {
        tell({ ...raceFrameHeader('Websocket::connect'), data: { ...runner(), token: session.vuex_token } })
        connected()
        timer = setInterval(sendReport, every * 1000)
      },
      message: onSocketMessage,
      lost: () => clearInterval(timer),
    })
    return connection.close
  }

  whileShown(() => (figures() ? sendData() : () => {}))
}
