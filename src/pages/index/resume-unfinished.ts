import { v1 } from '@/core/api/v1'
import { inBackground } from '@/core/api/failures'
import { parseRecord } from '@/core/api/records'
import { offerToResumeRun } from '@/core/runs/unfinished'
import { hasStoredWorkout, offerToResumeWorkout } from '@/core/results/workout'
import { ask, toast } from '@/platform/dialogs'
import type { PageNavigation } from '@/platform/pages'
import { os } from '@/platform/system'
import { createRaceReminder } from './race-reminder'

/** Asks the user a question. If that isn't possible now, returns a function that asks it later. */
type Question = () => Promise<Question | undefined>

/**
 * Reminds the user of what is unfinished, one message at a time: a workout stored on the phone, then a race under way,
 * then a walk that the servers know of. Returns a function that continues with this; call it whenever the user returns
 * to the home tab.
 */
export function resumeUnfinished(page: PageNavigation) {
  const remindOfRace = createRaceReminder(page)
  // If a walk is stored on the phone, `resumeStored` asks whether to continue it. The servers' record of the same walk
  // is then ignored.
  let missed: Question | undefined = hasStoredWorkout(WALK_PAGE)
    ? undefined
    : () => inBackground(() => askForWalk(page))

  async function goOn() {
    await inBackground(remindOfRace)
    const question = missed
    missed = undefined
    missed = await question?.()
  }
  let turn = resumeStored(page).then(goOn)
  return () => (turn = turn.then(goOn, goOn))
}

async function resumeStored(page: PageNavigation) {
  await inBackground(() => offerToResumeRun(page))
  await inBackground(() => offerToResumeWorkout(page, true))
}

const WALK_PAGE = `pages/onlineMarathon/${os() === 'android' ? 'walkAndroid' : 'walkiOS'}`
const NO_WALK = { type: '', time: '', rarget: '', state: '', step: '', walk_type: '' }

/** Offers to continue a walk that was interrupted because the app was closed. */
async function askForWalk(page: PageNavigation): Promise<Question | undefined> {
  const { time, step, walk_type, match_id } = parseRecord(await v1.saveCoordinateStepV2(NO_WALK), {
    /** In seconds. */
    time: 0,
    step: 0,
    walk_type: '',
    match_id: '',
  })
  if (!(time > 0 && step > 0)) return undefined
  // If another page is open, such as a workout that the user has just continued, asks about the walk later.
  const askAgain = () => inBackground(() => askForWalk(page))
  if (!page.isOnTop()) return askAgain
  const goesOn = await ask({
    content: `上次的健步走还没有结束，已经走了${step}步，要继续吗？`,
    confirmText: '接着走',
    cancelText: '保存',
  })
  if (goesOn && !page.open(`/${WALK_PAGE}`, { matchId: match_id }, { goesOn: true })) return askAgain
  // If the user closes the question about the walk without an answer, it is asked again at the app's next start.
  if (goesOn === false) {
    await v1.saveHistoryStepV2({ time, step, walk_type })
    toast('保存成功')
  }
  return undefined
}
