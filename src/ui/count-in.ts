import { onUnload } from '@/platform/pages'
import { playOnce } from '@/platform/sound'

export interface Counted {
  /** 3, 2, 1, 0 (go), then 5: it has begun. */
  countdown: 3 | 2 | 1 | 0 | 5
}

const SOUNDS = ['numgo', 'num1', 'num2', 'num3']

/** Three, two, one, go; answers how to begin it. `gone` is called when the last word has been heard. */
export function useCountIn(run: Counted, { gone, begin }: { gone(): void; begin(): void }) {
  let timer: ReturnType<typeof setInterval> | undefined
  const say = (count: number) => playOnce(`/static/sport/${SOUNDS[count]}.mp3`)
  const stop = () => clearInterval(timer)
  onUnload(stop)

  function count() {
    if (run.countdown === 5) return
    if (run.countdown === 0) {
      stop()
      run.countdown = 5
      return begin()
    }
    run.countdown--
    const said = say(run.countdown)
    if (run.countdown === 0) void said.then(gone)
  }

  return () => {
    run.countdown = 3
    void say(3)
    timer = setInterval(count, 1000)
  }
}
