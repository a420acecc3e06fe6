import { addon } from '@/core/api/addon'
import { v1 } from '@/core/api/v1'
import { inBackground } from '@/core/failures'
import { checkRealName } from '@/core/real-name'
import { take } from '@/core/records'
import { preload, type Ways } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'

/** What the home tab sees to, each time it opens, for whoever has signed in. Nobody waits for it. */
export function startUp(page: Ways) {
  setTimeout(() => inBackground(checkRealName), 500)
  void inBackground(noteSystemOption)
  void import('./take-up').then(({ takeUp }) => takeUp(page))
  void inBackground(() => askForRace(page))
  void import('@/core/update').then(({ getServerNo }) => inBackground(() => getServerNo()))
}

const noteSystemOption = async () => writeStorage('sportCoefficient', await v1.getSystemOption())

const CHECK_IN = 1
const RUNNING = 3

async function askForRace({ open }: Ways) {
  const { game_status } = take(await addon.matchInfo({ match_id: '' }), { game_status: 0 })
  const status = Number(game_status)
  writeStorage('game_status', status)
  if ((status === CHECK_IN || status === RUNNING) && !readStorage('modelTip')) open('./raceNotice', { status })
  preload('/pages/my/workbench/im/message')
}
