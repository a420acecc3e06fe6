import { addon } from '@/core/api/addon'
import { v1 } from '@/core/api/v1'
import { inBackground } from '@/core/failures'
import { checkRealName } from '@/core/real-name'
import { take } from '@/core/records'
import { ask } from '@/platform/dialogs'
import { preload, type Ways } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'
import { os } from '@/platform/system'

/** What the home tab sees to, each time it opens, for whoever has signed in. Nobody waits for it. */
export function startUp(page: Ways) {
  setTimeout(() => inBackground(checkRealName), 500)
  void inBackground(noteSystemOption)
  void takeUp(page)
  void inBackground(() => askForRace(page))
  void import('@/core/update').then(({ getServerNo }) => inBackground(() => getServerNo()))
}

const noteSystemOption = async () => writeStorage('sportCoefficient', await v1.getSystemOption())

/** Whatever the app was closed over, one question after the other. */
async function takeUp(page: Ways) {
  const { takeUpRun } = await import('@/core/runs/unfinished')
  await inBackground(() => takeUpRun(page))
  const { hasWorkout, takeUpWorkout } = await import('@/core/runs/workout')
  const isKnown = hasWorkout(WALK)
  await inBackground(() => takeUpWorkout(page))
  // What the phone keeps, the servers have as well: nobody is asked about it twice.
  if (!isKnown) await inBackground(() => askForWalk(page))
  else if (!hasWorkout(WALK)) await inBackground(() => v1.saveCoordinateStepV2({ ...NO_WALK, ...NOTHING_WALKED }))
}

const WALK = `pages/onlineMarathon/${os() === 'android' ? 'walkAndroid' : 'walkiOS'}`
const NO_WALK = { type: '', time: '', rarget: '', state: '', step: '', walk_type: '' }
/** Takes the place of what was given up. */
const NOTHING_WALKED = { type: 'bind', time: 0, step: 0, walk_type: 1 }

/** Somebody whose app ended in the middle of a walk can take it up again. */
async function askForWalk({ isOnTop, open }: Ways) {
  const { time, step, walk_type, match_id } = take(await v1.saveCoordinateStepV2(NO_WALK), {
    /** In seconds. */
    time: 0,
    step: 0,
    walk_type: '',
    match_id: '',
  })
  // Nobody is asked in the middle of something else, such as the run that was just taken up.
  if (!(time > 0 && step > 0) || !isOnTop()) return
  const goesOn = await ask({
    content: '检测到你有意外退出的赛事,请问是否需要继续?',
    confirmText: '确认',
    cancelText: '取消',
  })
  if (goesOn) open(`/${WALK}`, { matchId: match_id }, { goesOn: true })
  // Without an answer it waits for the next start.
  else if (goesOn === false) await v1.saveHistoryStepV2({ time, step, walk_type })
}

const CHECK_IN = 1
const RUNNING = 3

async function askForRace({ open }: Ways) {
  const { game_status } = take(await addon.matchInfo({ match_id: '' }), { game_status: 0 })
  const status = Number(game_status)
  writeStorage('game_status', status)
  if ((status === CHECK_IN || status === RUNNING) && !readStorage('modelTip')) open('./raceNotice', { status })
  preload('/pages/my/workbench/im/message')
}
