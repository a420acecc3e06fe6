import { ask } from '@/platform/dialogs'
import { onReady, onUnload, useDraft, usePage, type Ways } from '@/platform/pages'
import { readStorage, removeStorage, writeStorage } from '@/platform/storage'
import { isRecord } from '../records'
import { session } from '../session'
import { holdRun, keysOfWorkouts, WORKOUT } from './stored'
import { askForGood } from './unfinished'

/** A workout that belongs to no event's track, as it was when the app was closed over it. */
interface Workout {
  id: number
  owner?: number
  /** The page that records it, and with what it was opened. */
  path: string
  query: Record<string, string | undefined>
  kilometres: number
  run: object
}

const keyOf = (id: number) => WORKOUT + id

const LEAVE = {
  content: '这次运动还没有结束。它会先留在手机里，下次可以继续。',
  confirmText: '离开',
  cancelText: '继续运动',
  stays: true,
}

/** Each would add its positions to those of the other. */
const ELSEWHERE = {
  content: '还有一次运动正在记录。两边同时记录，距离会不准。',
  confirmText: '仍要开始',
  cancelText: '先不开始',
}

/** Those that somebody keeps for later. They are asked about again at the next start, not at every run until then. */
const kept = new Set<number>()
/** Those that somebody has left since the app was opened: the next run asks about them, the home page only when it is opened anew. */
const left = new Set<number>()

const workouts = () =>
  keysOfWorkouts()
    .map(key => readStorage<Workout>(key))
    .filter(workout => isRecord(workout) && workout.owner === session.vuex_user.id)
    .filter(workout => workout !== undefined)
    .sort((a, b) => b.id - a.id)

/** Whether this phone has a workout of such a page that was not ended. */
export const hasWorkout = (page: string) => workouts().some(({ path }) => path === page)

/** What the calling page is to go on from, when somebody takes their workout up again. */
export function takenUp<Run extends object>(): Run | undefined {
  const { handed } = usePage()
  return handed.takenUp ? (readStorage<Workout>(keyOf(Number(handed.takenUp)))?.run as Run | undefined) : undefined
}

/**
 * Keeps the workout of the calling page until its runner has ended it: a reload brings its draft back, a closed app only
 * this. `tell` says how far it has got, and as what it is taken up again; nothing before it has begun.
 */
export function keepWorkout(tell: () => Pick<Workout, 'kilometres' | 'run'> | undefined) {
  const { route, query, handed, back } = usePage()
  const { id } = useDraft({ id: Number(handed.takenUp) || Date.now() }, 'workout')
  const held = holdRun({ id }, 5000)
  const runner = session.vuex_user.id
  let isOver = false

  function keep() {
    const told = !isOver && tell()
    if (!told) return
    // Whoever signs out on the way, or in with another account that becomes this one, is still its owner.
    const owner = readStorage<Workout>(keyOf(id))?.owner ?? runner ?? session.vuex_user.id
    writeStorage(keyOf(id), { id, owner, path: route.path, query, ...told } satisfies Workout)
  }
  let timer: ReturnType<typeof setInterval>
  onReady(() => (timer = setInterval(keep, 3000)))
  onUnload(() => {
    clearInterval(timer)
    keep()
    left.add(id)
    void held.then(release => release?.())
  })
  return {
    /** No other workout has the same, taken up or not. */
    id,
    /** It is saved, or not wanted. Whatever else closes the page leaves it for later. */
    end() {
      isOver = true
      removeStorage(keyOf(id))
    },
    /** What the back key does where a workout may be left. */
    async leave() {
      if (await ask(LEAVE)) back()
    },
  }
}

/**
 * Asks about the workouts that were not ended, or only about those that the app was closed over. Answers whether somebody
 * goes on with one, here or in another window.
 */
export async function takeUpWorkout({ isOnTop, open, back }: Pick<Ways, 'isOnTop' | 'open' | 'back'>, isStart = false) {
  for (const workout of workouts().filter(({ id }) => !kept.has(id) && !(isStart && left.has(id)))) {
    // Another window records it; one that was just closed lets go of it within seconds.
    const release = isOnTop() && (await holdRun(workout, 5000))
    if (!release) {
      if (isStart || !isOnTop() || (await ask(ELSEWHERE))) continue
      back()
      return true
    }
    try {
      if (await goesOn(workout)) return !!open(`/${workout.path}`, workout.query, { takenUp: workout.id })
    } finally {
      release()
    }
  }
  return false
}

async function goesOn({ id, kilometres }: Workout) {
  // Of what no network took nobody knows yet how far it was.
  const way = kilometres >= 0.01 ? `，已经完成${kilometres.toFixed(2)}公里` : ''
  const isWanted = await ask({
    content: `上次的运动还没有结束${way}，要继续吗？`,
    confirmText: '继续运动',
    cancelText: '不继续',
  })
  // Without an answer it is asked about again.
  if (isWanted !== false) return isWanted
  if (await askForGood(way ? `已经完成的${kilometres.toFixed(2)}公里` : '上次的运动')) removeStorage(keyOf(id))
  else kept.add(id)
  return false
}
