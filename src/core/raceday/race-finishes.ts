import { watch } from 'vue'
import { connectSocket } from '@/platform/socket'
import { writeStorage } from '@/platform/storage'
import type { RaceFrameToServer, RaceReport, RunnerIds } from '../../../server/sockets/race-frames'
import { config } from '../config'
import { readStorageAs } from '../api/records'
import { session, signedIn } from '../session/session'

export const raceFrameHeader = <Action extends string>(classAndAction: Action) =>
  ({ version: 'v1', module: 'sports', classAndAction, type: 'match', platform: 'app' }) as const

/** Storage key of the finishes that the server hasn't confirmed yet, also those of users who aren't signed in now. */
export const FINISHES_KEY = 'raceFinishes'
const storedFinishes = () => readStorageAs<RaceReport[]>(FINISHES_KEY, [{}])
const ownFinishes = () => storedFinishes().filter(({ user_id }) => user_id === session.vuex_user.id)
const othersThan = ({ player_id }: RunnerIds) => storedFinishes().filter(finish => finish.player_id !== player_id)
const storeFinishes = (finishes: RaceReport[]) => writeStorage(FINISHES_KEY, finishes.length ? finishes : undefined)

export const hasUnsentFinishes = () => ownFinishes().length > 0

/**
 * Sends a runner's last report from a race. The report is stored until the server has confirmed it, even if the app is
 * closed.
 */
export function reportFinish(finish: RaceReport) {
  storeFinishes([...othersThan(finish), finish])
  void sendFinishes()
}

const deliveries = new Map<RunnerIds['player_id'], Promise<void>>()

/** Sends the user's stored finishes. Resolves once the server has confirmed them all. */
export async function sendFinishes() {
  if (!signedIn()) return
  const sent = ownFinishes().map(finish => {
    const { player_id } = finish
    if (!deliveries.has(player_id))
      deliveries.set(
        player_id,
        deliver(finish).finally(() => deliveries.delete(player_id)),
      )
    return deliveries.get(player_id)
  })
  await Promise.all(sent)
}

/**
 * How long to wait for a reply to the first frame of a connection. Some servers don't reply to this frame: then the
 * report is sent all the same.
 */
const GREETING_TIMEOUT_MS = 3000

const deliver = (finish: RaceReport) =>
  new Promise<void>(done => {
    const { player_id, user_id } = finish
    let isHeard = false
    let greeting: ReturnType<typeof setTimeout> | undefined
    const tell = (frame: RaceFrameToServer) => connection.send(JSON.stringify(frame))
    function end() {
      connection.close()
      done()
    }
    function say() {
      clearTimeout(greeting)
      tell({ ...raceFrameHeader('Websocket::match'), data: finish })
    }
    const connection = connectSocket(config.socketurl, {
      open() {
        // Another user has signed in meanwhile. The finish isn't sent in their name, but waits for its runner.
        if (user_id !== session.vuex_user.id) return end()
        tell({ ...raceFrameHeader('Websocket::connect'), data: { player_id, user_id, token: session.vuex_token } })
        greeting = setTimeout(say, GREETING_TIMEOUT_MS)
      },
      message() {
        // The first reply may belong to the first frame, however late it comes. Only the second one confirms the report.
        if (isHeard) {
          storeFinishes(othersThan(finish))
          end()
        } else {
          isHeard = true
          say()
        }
      },
      lost() {
        clearTimeout(greeting)
        isHeard = false
      },
    })
  })

// Sends stored finishes after each sign-in, and at the start of the app.
watch(
  () => session.vuex_token,
  () => void sendFinishes(),
  { immediate: true },
)
