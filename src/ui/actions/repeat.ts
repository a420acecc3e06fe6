import { nextTick, onMounted, onUnmounted } from 'vue'
import { isExpected } from '@/core/api/failures'
import { LocationFailure } from '@/platform/location'
import { onHide, onShow, useWindow } from '@/platform/pages'

export type RepeatInterval = (
  | /** Seconds from one start of the repeated function to the next. */ { every: number; pause?: undefined }
  | /** Seconds from the end of the repeated function to its next start. */ { pause: number; every?: undefined }
) & {
  /** Keeps running while another page covers this one. */
  covered?: boolean
  /** Waits one interval before the first run, as the page has already loaded the data itself. */
  later?: boolean
}

/**
 * Runs something at regular intervals, from when the page shows until it hides or closes:
 *
 *     const duty = useRepeat(async () => (task.value = await v1.dutyTask<Task>({ id })), { pause: 60 })
 *
 * Runs never overlap. The user isn't told of network failures and refusals, as the next run may succeed.
 */
export function useRepeat(run: () => unknown, { every, pause, covered, later }: RepeatInterval) {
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
    })().then(() => {
      // Only here, as a run that fails at once ends before `running` is set.
      running = undefined
      plan(pause)
    })
    return running
  }

  /**
   * Calls the repeated function at once, and restarts the interval. If a call is already under way, another one follows
   * it, as the reply to the first may be outdated.
   */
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
  // A component that is mounted after its page has been shown gets no `show` event.
  onMounted(() => nextTick(() => isOn || isGone || (window.visible && begin())))
  onUnmounted(() => {
    isGone = true
    rest()
  })
  return { now }
}
