import { mayBegin } from '@/core/runs/next'
import { useRecording } from '@/core/runs/recording'
import { onUnload, useDraft, usePage } from '@/platform/pages'
import { askForMotion } from '@/platform/sensors'
import { playOnce } from '@/platform/sound'

/** In place of a count: nobody is counted in any more, or yet. Phones have stored it as this number. */
export const NO_COUNT = 5

export interface Counted {
  /** 3, 2, 1, then 0 for "go". */
  countdown: 3 | 2 | 1 | 0 | typeof NO_COUNT
}

/** From the page's first moment to the end of "go". */
export const isCountingIn = ({ countdown }: Counted) => countdown !== NO_COUNT

const SOUNDS = ['numgo', 'num1', 'num2', 'num3']

interface CountInEnd {
  /** The spoken "go" has been heard. */
  gone?(): void
  begin?(): void
  /** So many seconds longer the "GO" stays on the screen. */
  lingers?: number
}

/** Three, two, one, go; answers how to begin it. */
export function useThreeTwoOne(run: Counted, { gone, begin, lingers = 0 }: CountInEnd = {}) {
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
    if (!isCountingIn(run)) return
    if (run.countdown === 0) {
      if (left-- > 0) return
      stop()
      run.countdown = NO_COUNT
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

/** Counts a run in that this phone records: once a page, an earlier one that was not ended is asked about first. */
export function useCountIn(run: Counted, end: CountInEnd) {
  const page = usePage()
  const { handed } = page
  const asked = useDraft({ isSettled: !!handed.takenUp }, 'count-in')
  const countIn = useThreeTwoOne(run, end)
  const isAlone = useRecording()

  return async () => {
    // An iPhone asks only in a tap whether steps may be counted, and once the run has begun nobody taps.
    askForMotion()
    if (!asked.isSettled && !(await mayBegin(page, isAlone))) return
    asked.isSettled = true
    countIn()
  }
}
