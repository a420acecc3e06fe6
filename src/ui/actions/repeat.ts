import { nextTick, onMounted, onUnmounted } from 'vue'
import { isExpected } from '@/core/failures'
import { LocationFailure } from '@/platform/location'
import { onHide, onShow, useWindow } from '@/platform/pages'

export type Rhythm = (
  | /** Seconds from start to start. */ { every: number; pause?: undefined }
  | /** Seconds from each reply to the next start. */ { pause: number; every?: undefined }
) & {
  /** Goes on while another page lies above. */
  covered?: boolean
  /** What it asks for is there when the page shows: it begins after the first span. */
  later?: boolean
}

/**
 * Does something again and again, at once whenever the page shows and until it hides or closes:
 *
 *     const duty = useRepeat(async () => (task.value = await v1.dutyTask<Task>({ id })), { pause: 60 })
 *
 * There is never a second run beside the first. One that fails says nothing: the next may succeed.
 */
export function useRepeat(run: () => unknown, { every, pause, covered, later }: Rhythm) {
  const window = useWindow()
  let isOn = false
  let isGone = false
  let timer: ReturnType<typeof setTimeout> | undefined
  let running: Promise<void> | undefined
  let next: Promise<void> | undefined

  function plan(seconds: number | undefined) {
    if (!isOn || seconds === undefined) return
    clearTimeout(timer)
    timer = setTimeout(() => (running ? plan(every) : void start()), seconds * 1000)
  }

  function start() {
    plan(every)
    running = (async () => {
      try {
        await run()
      } catch (error) {
        if (!isExpected(error) && !(error instanceof LocationFailure)) reportError(error)
      }
      running = undefined
      plan(pause)
    })()
    return running
  }

  /** Runs at once, and counts from there. A reply on its way may be older than the change that calls for this. */
  async function now(): Promise<void> {
    if (isGone) return
    if (!running) return start()
    next ??= running.then(() => {
      next = undefined
      return now()
    })
    await next
  }

  function begin() {
    isOn = true
    if (later) plan(every ?? pause)
    else void now()
  }
  function rest() {
    isOn = false
    clearTimeout(timer)
  }

  onShow(() => isGone || begin())
  onHide(() => covered || rest())
  // A part that comes when its page is already there does not hear that it shows.
  onMounted(() => nextTick(() => isOn || isGone || (window.visible && begin())))
  onUnmounted(() => {
    isGone = true
    rest()
  })
  return { now }
}
