import { ask, busy, toast } from '@/platform/dialogs'
import { onReady, onReturn, onUnload, preload, useDraft, usePage, type Ways } from '@/platform/pages'
import { isWaiting, sendLater, useSending } from '../results'
import type { Saved, ResultTexts } from '../results/way'
import { isTooShort, outcomeOf, secondsOf } from '../results/workouts'
import { session, signedIn } from '../session'
import { forgetWorkout, holdRun, keepWorkout, storedWorkouts, workoutOf, type Workout } from './stored'

const LEAVE = {
  content: '这次运动还没有结束。它会先留在手机里，下次可以继续。',
  confirmText: '离开',
  cancelText: '继续运动',
  stays: true,
}
const QUIT = { confirmText: '我要退出', cancelText: '继续运动', stays: true }

/** Workouts left since the app was opened: the next run asks about them, the home page only once the app opens anew. */
const left = new Set<number>()

/** What was ended is on its way to the servers. */
const unfinished = () => storedWorkouts().filter(({ id }) => !isWaiting(id))

/** Whether this phone knows of a workout of such a page that the servers may still take for unfinished. */
export const hasWorkout = (page: string) => storedWorkouts().some(({ path }) => path === page)

/** What the calling page is to go on from, when somebody takes their workout up again. */
export function takenUp<Run extends object>(): Run | undefined {
  const { handed } = usePage()
  return handed.takenUp ? workoutOf<Run>(Number(handed.takenUp))?.run : undefined
}

/**
 * Keeps the workout of the calling page until its runner has ended it: a reload brings its draft back, a closed app only
 * this. `tell` says how far it has got, and as what it is taken up again; nothing before it has begun.
 */
export function useWorkout(
  tell: () => object | undefined,
  {
    next,
    show,
    leave,
  }: {
    /** The page that follows where no network is: it may end there. */
    next: string
    /** Opens what follows the end; nothing is known of what has not reached the servers yet. */
    show(saved: Saved | undefined, told: ResultTexts): void
    leave(): void
  },
) {
  const { route, query, handed, back, replace } = usePage()
  const { id } = useDraft({ id: Number(handed.takenUp) || Date.now() }, 'workout')
  const sending = useSending(id, 'result')
  const held = holdRun({ id }, 5000)
  const runner = session.vuex_user.id
  let isOver = false

  function keep() {
    const run = !isOver && !sending.kept.isSent && tell()
    if (!run) return
    // Whoever signs out on the way, or in with another account that becomes this one, is still its owner.
    const owner = workoutOf(id)?.owner ?? runner ?? session.vuex_user.id
    keepWorkout({ id, owner, path: route.path, query, run })
  }
  let timer: ReturnType<typeof setInterval>
  onReady(() => {
    timer = setInterval(keep, 3000)
    void preload(next)
  })
  onUnload(() => {
    clearInterval(timer)
    keep()
    left.add(id)
    void held.then(release => release?.())
  })

  function quit() {
    isOver = true
    if (!sending.kept.isSent) forgetWorkout(id)
    leave()
  }

  /** Ends the workout: from then on it reaches the servers by itself, whatever becomes of this page. */
  async function end() {
    keep()
    const workout = workoutOf(id)
    // While the app was loaded anew, or its runner signed in, it has arrived.
    if (!workout) return show(sending.kept.saved ?? {}, sending.kept.told ?? {})
    if (!sending.kept.isSent && isTooShort(workout)) {
      if (await ask({ ...QUIT, content: '距离过短,现在结束将无法保存' })) quit()
      return
    }
    const { purpose, told } = outcomeOf(workout)
    const done = busy('正在保存')
    const { saved, asks, failure = '', told: latest } = await sending.send(purpose, told, workout.owner).finally(done)
    if (!saved && asks === 'refused') return hearNo(failure)
    // Whoever signs in comes back here.
    if (!saved && !signedIn() && !wasAway) return
    if (!saved) toast(failure)
    show(saved, latest)
  }

  async function hearNo(words: string) {
    if (await ask({ ...QUIT, content: `${words}\n退出后记录留在手机里，会自动重新保存。` })) return quit()
    isOver = true
    sending.takeBack()
    replace(`/${route.path}`, query, { takenUp: id })
  }

  let wasAway = false
  const goOn = () => sending.kept.isSent && void end()
  onReady(goOn)
  onReturn(() => {
    wasAway = sending.kept.isSent
    goOn()
  })

  return {
    id,
    /** It is no longer recorded, though its page may be shown again. */
    isEnded: () => sending.kept.isSent,
    end,
    /** What the back key does where a workout may be left. */
    async leave() {
      if (await ask(LEAVE)) back()
    },
  }
}

/** What is ended without its page reaches the servers by itself, or is too short to be kept. */
function endWorkout(workout: Workout) {
  if (isTooShort(workout)) return forgetWorkout(workout.id)
  const { purpose, told } = outcomeOf(workout)
  const { sent, known } = workout.run as Sent
  sendLater(purpose, told, { time: workout.id, mark: sent ? (known ?? '{}') : undefined })
}
/** What an older app noted of a workout that it sent without an answer: `known` are the user's figures before. */
interface Sent {
  sent?: boolean
  known?: string
}

const timeText = (seconds: number) => (seconds < 60 ? `${seconds}秒` : `${Math.round(seconds / 60)}分钟`)

/**
 * Asks about the workouts that were not ended, or only about those that the app was closed over. Answers whether somebody
 * goes on with one.
 */
export async function takeUpWorkout({ isOnTop, open }: Pick<Ways, 'isOnTop' | 'open'>, isStart = false) {
  for (const workout of unfinished().filter(({ id }) => !(isStart && left.has(id)))) {
    // Another window may record it; one that was just closed lets go of it within seconds.
    const release = isOnTop() && (await holdRun(workout, 5000))
    if (!release) continue
    try {
      // What nobody could save is nothing to ask about.
      const goesOn =
        !isTooShort(workout) &&
        (await ask({
          content: `上次的运动还没有结束，已经进行了${timeText(secondsOf(workout))}，要继续吗？`,
          confirmText: '继续运动',
          cancelText: '保存',
        }))
      if (goesOn) return !!open(`/${workout.path}`, workout.query, { takenUp: workout.id })
      // Without an answer it is asked about again.
      if (goesOn === false) endWorkout(workout)
    } finally {
      release()
    }
  }
  return false
}
