import { onUnload } from '@/platform/pages'
import { playOnce } from '@/platform/sound'

export interface Counted {
  /** 3, 2, 1, 0 (go), then 5: it has begun. */
  countdown: 3 | 2 | 1 | 0 | 5
}

const SOUNDS = ['numgo', 'num1', 'num2', 'num3']

interface CountInEnd {
  /** The last word has been heard. */
  gone(): void
  begin(): void
  /** So many seconds more it stands there. */
  lingers?: number
}

/** Three, two, one, go; answers how to begin it. */
export function useCountIn(run: Counted, { gone, begin, lingers = 0 }: CountInEnd) {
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
    if (run.countdown === 5) return
    if (run.countdown === 0) {
      if (left-- > 0) return
      stop()
      run.countdown = 5
      return begin()
    }
    run.countdown--
    const said = say(run.countdown)
    if (run.countdown === 0) void said.then(() => isOpen && gone())
  }

  return () => {
    run.countdown = 3
    left = lingers
    void say(3)
    timer = setInterval(count, 1000)
  }
}
