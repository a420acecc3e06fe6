import { settleEarlierWorkouts } from '@/core/results/before-start'
import { useRecordingLock } from '@/core/runs/recording-lock'
import { onUnload, useDraft, usePage } from '@/platform/pages'
import { askForMotion } from '@/platform/sensors'
import { playOnce } from '@/platform/sound'

/**
 * Value of `countdown` while there is no countdown, before or after it. Phones have stored this number, so it must
 * stay.
 */
export const NO_COUNTDOWN = 5

export interface CountdownState {
  /** 3, 2, 1, then 0 for "go". */
  countdown: 3 | 2 | 1 | 0 | typeof NO_COUNTDOWN
}

/** Whether the countdown is running. It begins when the page opens, and ends after "go". */
export const isCountingDown = ({ countdown }: CountdownState) => countdown !== NO_COUNTDOWN

const SOUNDS = ['numgo', 'num1', 'num2', 'num3']

interface CountdownEnd {
  /** Called after the spoken "go". */
  gone?(): void
  begin?(): void
  /** For how many more seconds "GO" stays on the screen. */
  lingers?: number
}

/** The countdown "three, two, one, go" before a run. Returns a function that starts it. */
export function useThreeTwoOne(run: CountdownState, { gone, begin, lingers = 0 }: CountdownEnd = {}) {
  let timer: ReturnType<typeof setInterval> | undefined
  let isOpen = true
  let left = lingers
  const say = (count: number) => playOnce(`/static/sport/${SOUNDS[count]}.mp3`)
  const stop = () => clearInterval(timer)
  onUnload(() => {
    isOpen = false
    stop()
  })

  function count() {
    if (!isCountingDown(run)) return
    if (run.countdown === 0) {
      if (left-- > 0) return
      stop()
      run.countdown = NO_COUNTDOWN
      return begin?.()
    }
    run.countdown--
    const said = say(run.countdown)
    if (run.countdown === 0) void said.then(() => isOpen && gone?.())
  }

  return () => {
    if (!isOpen) return
    stop()
    run.countdown = 3
    left = lingers
    void say(3)
    timer = setInterval(count, 1000)
  }
}

/**
 * Counts down to a run that this phone records. Before that, asks the user about an earlier run that wasn't ended, but
 * only once per page.
 */
export function useStartCountdown(run: CountdownState, end: CountdownEnd) {
  const page = usePage()
  const { handed } = page
  const asked = useDraft({ isSettled: !!handed.takenUp }, 'count-in')
  const startCountdown = useThreeTwoOne(run, end)
  const isAlone = useRecordingLock()

  return async () => {
    // iPhones ask for the permission to count steps only after a tap. During the run there will be none, so ask now.
    askForMotion()
    if (!asked.isSettled && !(await settleEarlierWorkouts(page, isAlone))) return
    asked.isSettled = true
    startCountdown()
  }
}
