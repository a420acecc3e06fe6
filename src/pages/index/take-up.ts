import { v1 } from '@/core/api/v1'
import { inBackground } from '@/core/failures'
import { take } from '@/core/records'
import { takeUpRun } from '@/core/runs/unfinished'
import { hasWorkout, takeUpWorkout } from '@/core/runs/workout'
import { ask, toast } from '@/platform/dialogs'
import type { Ways } from '@/platform/pages'
import { os } from '@/platform/system'
import { raceCall } from './race-call'

/** Asks the user something. Where nobody was there to hear it, it answers what to ask later. */
type Question = () => Promise<Question | undefined>

/**
 * One thing after the other, as each would hide the next: what the phone knows that the app was closed over, then a race
 * under way, then a walk that the servers know of. Answers what is to be done whenever somebody is back on the home tab.
 */
export function takeUp(page: Ways) {
  const callToRace = raceCall(page)
  // What the phone keeps, the servers have as well: nobody is asked about it twice.
  let missed: Question | undefined = hasWorkout(WALK) ? undefined : () => inBackground(() => askForWalk(page))

  async function goOn() {
    await inBackground(callToRace)
    const question = missed
    missed = undefined
    missed = await question?.()
  }
  let turn = takeUpKept(page).then(goOn)
  return () => (turn = turn.then(goOn, goOn))
}

async function takeUpKept(page: Ways) {
  await inBackground(() => takeUpRun(page))
  await inBackground(() => takeUpWorkout(page, true))
}

const WALK = `pages/onlineMarathon/${os() === 'android' ? 'walkAndroid' : 'walkiOS'}`
const NO_WALK = { type: '', time: '', rarget: '', state: '', step: '', walk_type: '' }

/** Somebody whose app ended in the middle of a walk can take it up again. */
async function askForWalk(page: Ways): Promise<Question | undefined> {
  const { time, step, walk_type, match_id } = take(await v1.saveCoordinateStepV2(NO_WALK), {
    /** In seconds. */
    time: 0,
    step: 0,
    walk_type: '',
    match_id: '',
  })
  if (!(time > 0 && step > 0)) return undefined
  // Nobody is asked in the middle of something else, such as the run that was just taken up.
  const askAgain = () => inBackground(() => askForWalk(page))
  if (!page.isOnTop()) return askAgain
  const goesOn = await ask({
    content: `上次的健步走还没有结束，已经走了${step}步，要继续吗？`,
    confirmText: '接着走',
    cancelText: '保存',
  })
  if (goesOn && !page.open(`/${WALK}`, { matchId: match_id }, { goesOn: true })) return askAgain
  // Without an answer it waits for the next start.
  if (goesOn === false) {
    await v1.saveHistoryStepV2({ time, step, walk_type })
    toast('保存成功')
  }
  return undefined
}
