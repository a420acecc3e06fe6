import { addon } from '@/core/api/addon'
import { v1 } from '@/core/api/v1'
import { inBackground } from '@/core/failures'
import { checkRealName } from '@/core/real-name'
import { take } from '@/core/records'
import { onReturn, preload, type Ways } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'
import { useToday } from '@/ui/page/clock'
import type { Question } from './take-up'

/** What the home tab sees to, each time it opens, for whoever has signed in. Nobody waits for it. */
export function startUp(page: Ways) {
  setTimeout(() => inBackground(checkRealName), 500)
  void inBackground(noteSystemOption)

  /** What found nobody on the home tab, because the notice of a race lay above, is asked when they are back. */
  let missed: Question | undefined
  void import('./take-up').then(async ({ takeUp }) => (missed = await takeUp(page)))
  onReturn(async () => {
    const question = missed
    missed = undefined
    missed = await question?.()
  })

  const askForRace = raceQuestion(page)
  void inBackground(askForRace)
  onReturn(() => void inBackground(askForRace), useToday())

  void import('@/core/update').then(({ getServerNo }) => inBackground(() => getServerNo()))
}

const noteSystemOption = async () => writeStorage('sportCoefficient', await v1.getSystemOption())

const CHECK_IN = 1
const RUNNING = 3

/** Tells each state of a race once, as soon as somebody is on the home tab. */
function raceQuestion({ open }: Ways) {
  let told = ''
  return async () => {
    const { game_status, match_id } = take(await addon.matchInfo({ match_id: '' }), { game_status: 0, match_id: 0 })
    const status = Number(game_status)
    writeStorage('game_status', status)
    preload('/pages/my/workbench/im/message')
    const state = `${match_id} ${status}`
    const tip = readStorage('modelTip')
    const isUnwanted = tip === true || (!!tip && tip === match_id)
    if ((status !== CHECK_IN && status !== RUNNING) || isUnwanted || told === state) return
    if (open('./raceNotice', { status, id: match_id })) told = state
  }
}
