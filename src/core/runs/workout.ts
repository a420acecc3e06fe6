import { ask } from '@/platform/dialogs'
import { onReady, onUnload, useDraft, usePage, type Ways } from '@/platform/pages'
import { readStorage, removeStorage, writeStorage } from '@/platform/storage'
import { session } from '../session'
import { holdRun, WORKOUT } from './stored'
import { isGivenUp } from './unfinished'

/** A workout that belongs to no event, as it was when the app was closed over it. */
interface Workout {
  id: number
  owner?: number
  /** The page that records it, and with what it was opened. */
  path: string
  query: Record<string, string | undefined>
  kilometres: number
  run: object
}

/** What the calling page is to go on from, when somebody takes their workout up again. */
export function takenUp<Run extends object>(): Run | undefined {
  const { handed } = usePage()
  const workout = readStorage<Workout>(WORKOUT)
  return handed.workout && workout?.id === Number(handed.workout) ? (workout.run as Run) : undefined
}

/**
 * Keeps the workout of the calling page until that is left: a reload brings its draft back, a closed app only this.
 * `tell` says how far it has got, and as what it is taken up again; nothing before it has begun.
 */
export function keepWorkout(tell: () => Pick<Workout, 'kilometres' | 'run'> | undefined) {
  const { route, query, handed } = usePage()
  const { id } = useDraft({ id: Number(handed.workout) || Date.now() }, 'workout')
  const held = holdRun({ id }, 5000)

  function keep() {
    const told = tell()
    if (told)
      writeStorage(WORKOUT, { id, owner: session.vuex_user.id, path: route.path, query, ...told } satisfies Workout)
  }
  let timer: ReturnType<typeof setInterval>
  onReady(() => (timer = setInterval(keep, 3000)))
  onUnload(() => {
    clearInterval(timer)
    if (readStorage<Workout>(WORKOUT)?.id === id) removeStorage(WORKOUT)
    void held.then(release => release?.())
  })
}

/** What the app does at its start about a workout that it was closed over. */
export async function takeUpWorkout({ isOnTop, open }: Pick<Ways, 'isOnTop' | 'open'>) {
  const workout = readStorage<Workout>(WORKOUT)
  if (!workout || workout.owner !== session.vuex_user.id || !isOnTop()) return
  const release = await holdRun(workout, 5000)
  // Another window records it; one that was just closed lets go of it within seconds.
  if (!release) return
  try {
    const goesOn = await ask({
      content: `上次的运动还没有结束，已经完成${workout.kilometres.toFixed(2)}公里，要继续吗？`,
      confirmText: '继续运动',
      cancelText: '不继续',
    })
    if (goesOn) open(`/${workout.path}`, workout.query, { workout: workout.id })
    // Without an answer it waits for the next start.
    else if (goesOn === false && (await isGivenUp({ distance: workout.kilometres }))) removeStorage(WORKOUT)
  } finally {
    release()
  }
}
