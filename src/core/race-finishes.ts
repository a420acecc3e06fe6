import { watch } from 'vue'
import { keepSocket } from '@/platform/socket'
import { writeStorage } from '@/platform/storage'
import type { RaceFrameToServer, RaceReport, Runner } from '../../server/sockets/race-frames'
import { config } from './config'
import { readKept } from './records'
import { session, signedIn } from './session'

export const envelope = <Action extends string>(classAndAction: Action) =>
  ({ version: 'v1', module: 'sports', classAndAction, type: 'match', platform: 'app' }) as const

/** Where finishes wait that no server has answered yet, also those of people who are not signed in now. */
export const FINISHES_KEY = 'raceFinishes'
const stored = () => readKept<RaceReport[]>(FINISHES_KEY, [{}])
const ours = () => stored().filter(({ user_id }) => user_id === session.vuex_user.id)
const othersThan = ({ player_id }: Runner) => stored().filter(finish => finish.player_id !== player_id)
const store = (finishes: RaceReport[]) => writeStorage(FINISHES_KEY, finishes.length ? finishes : undefined)

export const hasFinishes = () => ours().length > 0

/** Sends the last report of a race. It outlives its page, a lost network and the app. */
export function reportFinish(finish: RaceReport) {
  store([...othersThan(finish), finish])
  void sendFinishes()
}

const sending = new Map<Runner['player_id'], Promise<void>>()

/** Settles once the servers have answered all that waits. */
export async function sendFinishes() {
  if (!signedIn()) return
  const sent = ours().map(finish => {
    const { player_id } = finish
    if (!sending.has(player_id))
      sending.set(
        player_id,
        deliver(finish).finally(() => sending.delete(player_id)),
      )
    return sending.get(player_id)
  })
  await Promise.all(sent)
}

/** So long (ms) the greeting waits for its answer: some servers answer reports alone. */
const GREETING = 3000

const deliver = (finish: RaceReport) =>
  new Promise<void>(done => {
    const { player_id, user_id } = finish
    let isSaid = false
    let greeting: ReturnType<typeof setTimeout> | undefined
    const tell = (frame: RaceFrameToServer) => connection.send(JSON.stringify(frame))
    function end() {
      connection.close()
      done()
    }
    function say() {
      clearTimeout(greeting)
      isSaid = true
      tell({ ...envelope('Websocket::match'), data: finish })
    }
    const connection = keepSocket(config.socketurl, {
      open() {
        // It waits for its runner, and is told in nobody else's name.
        if (user_id !== session.vuex_user.id) return end()
        tell({ ...envelope('Websocket::connect'), data: { player_id, user_id, token: session.vuex_token } })
        greeting = setTimeout(say, GREETING)
      },
      message() {
        if (!isSaid) return say()
        store(othersThan(finish))
        end()
      },
      lost() {
        clearTimeout(greeting)
        isSaid = false
      },
    })
  })

// Also what an earlier start of the app has left.
watch(
  () => session.vuex_token,
  () => void sendFinishes(),
  { immediate: true },
)
