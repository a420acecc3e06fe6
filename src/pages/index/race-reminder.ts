import { addon } from '@/core/api/addon'
import { parseRecord } from '@/core/api/records'
import { UNWANTED_NOTICE_KEY } from '@/core/storage-keys'
import { type PageNavigation, preload } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'

const CHECK_IN = 1
const RUNNING = 3

/** Tells the user on the home tab that a race is checking in or under way, once for each of these states. */
export function createRaceReminder({ open }: PageNavigation) {
  let told = ''
  return async () => {
    const { game_status, match_id } = parseRecord(await addon.matchInfo({ match_id: '' }), {
      game_status: 0,
      match_id: 0,
    })
    const status = Number(game_status)
    writeStorage('game_status', status)
    void preload('/pages/my/workbench/im/message')
    const state = `${match_id} ${status}`
    const tip = readStorage(UNWANTED_NOTICE_KEY)
    const isUnwanted = tip === true || (!!tip && tip === match_id)
    if ((status !== CHECK_IN && status !== RUNNING) || isUnwanted || told === state) return
    if (open('./raceNotice', { status, id: match_id })) told = state
  }
}
