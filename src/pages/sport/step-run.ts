import { useWorkout } from '@/core/results/workout'
import { onReady, onUnload } from '@/platform/pages'
import { createStepUploader } from '@/platform/step-uploader'
import { useScreenOn } from '@/platform/system'
import { isCountingDown, useStartCountdown, type CountdownState } from '@/ui/runs/start-countdown'
import { oneAtATime } from '@/ui/actions/guards'
import { passedSeconds, useRunClock, type RunClock } from '@/ui/runs/run-clock'

/** A workout whose distance is computed from its steps. Its page stores it as a draft. */
export interface StepRun extends CountdownState {
  paused: boolean
  seconds: number
  steps: number
}

/** Starts a workout with a countdown, then counts time and steps. They are stored in case the app is closed. */
export function useStepRun(
  run: StepRun,
  heard: {
    /** `began`: time and steps are counted from now on. `rested`: they are paused. */
    began?(): void
    rested?(): void
    /** Called when the phone has counted more footsteps. */
    stepped?(): void
    /** Whether the clock begins as soon as "go" was spoken. Otherwise, it begins when the countdown disappears. */
    atGo?: boolean
  } & Parameters<typeof useWorkout>[1],
) {
  const clock: RunClock = { passed: run.seconds * 1000 }
  const ticking = useRunClock(clock, () => (run.seconds = passedSeconds(clock)))
  const uploader = createStepUploader({
    onStep({ detail }) {
      run.steps = detail.stepCount
      heard.stepped?.()
    },
  })

  const workout = useWorkout(() => (isCountingDown(run) ? undefined : { ...run, paused: true }), heard)

  function go() {
    run.paused = false
    ticking.start()
    uploader.start(undefined, undefined, run.steps)
    heard.began?.()
  }
  function pause() {
    run.paused = true
    ticking.stop()
    uploader.pause()
    heard.rested?.()
  }
  const startCountdown = useStartCountdown(run, heard.atGo ? { gone: go, lingers: 1 } : { begin: go })

  useScreenOn()
  onReady(() => {
    if (isCountingDown(run)) void startCountdown()
    else if (!run.paused) go()
  })
  onUnload(() => uploader.stop())

  /** The buttons to pause and to continue lie in the same place: a double tap must not press both. */
  const press = oneAtATime((act: () => void) => act(), 500)
  const end = oneAtATime(async () => {
    pause()
    await workout.end()
  })
  return { workout, go, pause, startCountdown, press, end }
}
