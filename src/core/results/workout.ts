import { ask, busy, toast } from '@/platform/dialogs'
import { onReady, onReturn, onUnload, type PageNavigation, preload, useDraft, usePage } from '@/platform/pages'
import { isResultWaiting, sendInBackground, useResultSending } from '.'
import type { SaveReply, ResultTexts } from './sender'
import { isTooShort, resultDataOf, secondsOf } from './workout-results'
import { session, signedIn } from '../session/session'
import { forgetWorkout, lockRun, storeWorkout, storedWorkouts, workoutOf, type Workout } from '../runs/stored'

const LEAVE_QUESTION = {
  content: '这次运动还没有结束。它会先留在手机里，下次可以继续。',
  confirmText: '离开',
  cancelText: '继续运动',
  stays: true,
}
const QUIT_QUESTION = { confirmText: '我要退出', cancelText: '继续运动', stays: true }

/**
 * Ids of the workouts whose pages were closed since the app was opened. Before a new workout, the app asks whether to
 * continue them. The home page only asks after the next start of the app.
 */
const closedWorkouts = new Set<number>()

/** Workouts that the user hasn't ended. Ended workouts wait to be sent, and are left out. */
const unfinishedWorkouts = () => storedWorkouts().filter(({ id }) => !isResultWaiting(id))

/**
 * Whether the phone has stored a workout of this page. An unfinished workout that the servers report may be the same
 * one.
 */
export const hasStoredWorkout = (page: string) => storedWorkouts().some(({ path }) => path === page)

/** The stored workout that the user continues in the calling page, if any. */
export function continuedWorkout<Run extends object>(): Run | undefined {
  const { handed } = usePage()
  return handed.takenUp ? workoutOf<Run>(Number(handed.takenUp))?.run : undefined
}

/**
 * Stores the workout of the calling page until the user has ended it, so that it can be continued after the app was
 * closed. A page's draft would only survive a reload. `tell` returns the data that the page needs to continue, or
 * undefined before the workout has begun.
 */
export function useWorkout(
  tell: () => object | undefined,
  {
    next,
    show,
    leave,
  }: {
    /** The page that opens after the workout. It is loaded early, as there may be no network at the end. */
    next: string
    /** Opens the page that follows the workout. `saved` is undefined if the result hasn't reached the servers yet. */
    show(saved: SaveReply | undefined, told: ResultTexts): void
    leave(): void
  },
) {
  const { route, query, handed, back, replace } = usePage()
  const { id } = useDraft({ id: Number(handed.takenUp) || Date.now() }, 'workout')
  const sending = useResultSending(id, 'result')
  const held = lockRun({ id }, 5000)
  const runner = session.vuex_user.id
  let isOver = false

  function storeProgress() {
    const run = !isOver && !sending.kept.isSent && tell()
    if (!run) return
    // The workout stays that of the user who began it, even if they sign out meanwhile, or sign in with another account
    // that is then merged with theirs.
    const owner = workoutOf(id)?.owner ?? runner ?? session.vuex_user.id
    storeWorkout({ id, owner, path: route.path, query, run })
  }
  let timer: ReturnType<typeof setInterval>
  onReady(() => {
    timer = setInterval(storeProgress, 3000)
    void preload(next)
  })
  onUnload(() => {
    clearInterval(timer)
    storeProgress()
    closedWorkouts.add(id)
    void held.then(release => release?.())
  })

  function quit() {
    isOver = true
    if (!sending.kept.isSent) forgetWorkout(id)
    leave()
  }

  /**
   * Ends the workout. It is then sent in the background, even if this page is closed. `isBack`: the user has ended it
   * before, and returns to this page, as from the sign-in.
   */
  async function end(isBack = false) {
    storeProgress()
    const workout = workoutOf(id)
    // The workout is no longer stored: it was sent during a reload of the app, or during the sign-in.
    if (!workout) return show(sending.kept.saved ?? {}, sending.kept.told ?? {})
    if (!sending.kept.isSent && isTooShort(workout)) {
      if (await ask({ ...QUIT_QUESTION, content: '距离过短,现在结束将无法保存' })) quit()
      return
    }
    const { purpose, told } = resultDataOf(workout)
    const done = busy('正在保存')
    const { saved, asks, failure = '', told: latest } = await sending.send(purpose, told, workout.owner).finally(done)
    if (saved) return show(saved, latest)
    if (asks === 'refused') return askAfterRefusal(failure)
    // The user has to sign in first: the sign-in page opens now, and leads back to this page.
    if (!signedIn() && !isBack) return
    toast(failure)
    show(undefined, latest)
  }

  async function askAfterRefusal(words: string) {
    if (await ask({ ...QUIT_QUESTION, content: `${words}\n退出后记录留在手机里，会自动重新保存。` })) return quit()
    isOver = true
    sending.takeBack()
    replace(`/${route.path}`, query, { takenUp: id })
  }

  // Goes on with a workout that was ended before a reload, or before the sign-in.
  onReady(() => sending.kept.isSent && void end())
  onReturn(() => sending.kept.isSent && void end(true))

  return {
    id,
    /** Whether the user has ended the workout. Its page may still be shown again. */
    isEnded: () => sending.kept.isSent,
    end: () => end(),
    /** For the back key: leaves the page if the user agrees. The workout can be continued later. */
    async leave() {
      if (await ask(LEAVE_QUESTION)) back()
    },
  }
}

/** Ends a workout whose page isn't open: sends it in the background, or deletes it if it is too short. */
function endWorkout(workout: Workout) {
  if (isTooShort(workout)) return forgetWorkout(workout.id)
  const { purpose, told } = resultDataOf(workout)
  const { sent, known } = workout.run as SentByOlderApp
  sendInBackground(purpose, told, { time: workout.id, mark: sent ? (known ?? '{}') : undefined })
}
/**
 * What older versions of the app stored about a workout that they had sent without getting a reply. `known` is what the
 * servers had counted for the user before.
 */
interface SentByOlderApp {
  sent?: boolean
  known?: string
}

const timeText = (seconds: number) => (seconds < 60 ? `${seconds}秒` : `${Math.round(seconds / 60)}分钟`)

/**
 * Asks whether to continue the workouts that were not ended, or to save them as they are. With `isStart`, it leaves out
 * those whose pages were closed since the app was opened. Returns whether the user continues one.
 */
export async function offerToResumeWorkout(
  { isOnTop, open }: Pick<PageNavigation, 'isOnTop' | 'open'>,
  isStart = false,
) {
  for (const workout of unfinishedWorkouts().filter(({ id }) => !(isStart && closedWorkouts.has(id)))) {
    // A workout that another window records is skipped. A page that was just closed releases its lock within seconds.
    const release = isOnTop() && (await lockRun(workout, 5000))
    if (!release) continue
    try {
      // A workout that is too short to be saved isn't worth a question: it is deleted.
      const goesOn =
        !isTooShort(workout) &&
        (await ask({
          content: `上次的运动还没有结束，已经进行了${timeText(secondsOf(workout))}，要继续吗？`,
          confirmText: '继续运动',
          cancelText: '保存',
        }))
      if (goesOn) return !!open(`/${workout.path}`, workout.query, { takenUp: workout.id })
      // Without an answer, the user is asked again another time.
      if (goesOn === false) endWorkout(workout)
    } finally {
      release()
    }
  }
  return false
}
