import { config } from '@/core/config'
import { isRecord } from '@/core/records'
import { keepSocket } from '@/platform/socket'
import type { RaceFrameToServer, RaceReport, Runner } from '../../../../../server/sockets/race-frames'
import { whileShown } from './shown'

const envelope = <Action extends string>(classAndAction: Action) =>
  ({ version: 'v1', module: 'sports', classAndAction, type: 'match', platform: 'app' }) as const

interface Reporter {
  /** In seconds. */
  every: number
  runner(): Runner
  figures(): Omit<RaceReport, keyof Runner | 'client_id'>
  connected(): void
  timed(time: object): void
  /** Answers whether this report was the last. Until the servers answer it, it is sent again. */
  sent(): boolean
}

/** Tells the race server how far the runner is, while the calling page or sub-window shows, and hears the race time. */
export function useReports({ every, runner, figures, connected, timed, sent }: Reporter) {
  let client_id: string | undefined
  let stop = () => {}

  function onSocketMessage(text: string) {
    let reply: unknown
    try {
      reply = JSON.parse(text)
    } catch {
      return
    }
    if (!isRecord(reply)) return
    if (reply.client_id) client_id = String(reply.client_id)
    if (isRecord(reply.data) && isRecord(reply.data.time)) timed(reply.data.time)
  }

  function sendData() {
    let timer: ReturnType<typeof setInterval> | undefined
    let isLast = false
    const tell = (frame: RaceFrameToServer) => connection.send(JSON.stringify(frame))
    const connection = keepSocket(config.socketurl, {
      open() {
        tell({ ...envelope('Websocket::connect'), data: runner() })
        connected()
        timer = setInterval(() => {
          tell({ ...envelope('Websocket::match'), data: { ...runner(), client_id, ...figures() } })
          isLast = sent()
        }, every * 1000)
      },
      message(text) {
        onSocketMessage(text)
        if (isLast) stop()
      },
      lost() {
        clearInterval(timer)
        isLast = false
      },
    })
    stop = connection.close
  }

  whileShown(() => {
    sendData()
    return () => stop()
  })
}
