import { $api } from '@/core/api/addon'
import { api } from '@/core/api/v1'
import { checkRealName } from '@/core/real-name'
import { accepted } from '@/core/reply'
import { ask } from '@/platform/dialogs'
import { isOnTop, open, preload } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'
import { os } from '@/platform/system'

/** What the home tab sees to, each time it opens, for whoever has signed in. */
export function startUp() {
  setTimeout(checkRealName, 500)
  void askForWalk()
  void askForRace()
  void import('@/core/update').then(({ getServerNo }) => getServerNo())
}

interface Walk {
  /** In seconds. */
  time: number
  step: number
  walk_type: string
  match_id: number | string
}

/** Somebody whose app ended in the middle of a walk can take it up again. */
async function askForWalk() {
  const { data: option } = await api.getSystemOption()
  if (accepted(option)) writeStorage('sportCoefficient', option.data)

  const { data: reply } = await api.saveCoordinateStepV2<Walk | null>('', '', '', '', '', '')
  const walk = accepted(reply) ? reply.data : null
  if (!walk || !(walk.time > 0 && walk.step > 0)) return
  const goesOn = await ask({
    content: '检测到你有意外退出的赛事,请问是否需要继续?',
    confirmText: '确认',
    cancelText: '取消',
  })
  const page = os() === 'android' ? 'walkAndroid' : 'walkiOS'
  if (goesOn) open(`/pages/onlineMarathon/${page}`, { matchId: walk.match_id })
  // Without an answer it waits for the next start.
  else if (goesOn === false) await api.saveHistoryStepV2(walk.time, walk.step, walk.walk_type)
}

const CHECK_IN = 1
const RUNNING = 3

async function askForRace() {
  const reply = await $api.matchInfo<{ game_status: number | string }>({ match_id: '' })
  if (!accepted(reply)) return
  const status = Number(reply.data.game_status)
  writeStorage('game_status', status)
  const isUnderWay = status === CHECK_IN || status === RUNNING
  if (isUnderWay && !readStorage('modelTip') && isOnTop('pages/index/index')) open('./raceNotice', { status })
  preload('/pages/my/workbench/im/message')
}
