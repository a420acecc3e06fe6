import { useWorkout } from '@/core/runs/workout'
import { onReady, onUnload } from '@/platform/pages'
import { createSport } from '@/platform/sport'
import { useScreenOn } from '@/platform/system'
import { isCountingIn, useCountIn, type Counted } from '@/ui/runs/count-in'
import { oneAtATime } from '@/ui/actions/guards'
import { passedSeconds, useRunClock, type RunClock } from '@/ui/runs/run-clock'

/** A workout whose way follows from its steps; its page keeps it as a draft. */
export interface StepRun extends Counted {
  paused: boolean
  seconds: number
  steps: number
}

/** Counts somebody in, then their time and their steps, and keeps them should the app be closed. */
export function useStepRun(
  run: StepRun,
  heard: {
    /** Time and steps begin to run, or rest. */
    began?(): void
    rested?(): void
    /** Another step was taken. */
    stepped?(): void
    /** The clock begins with the last word of the count-in, not after it. */
    atGo?: boolean
  } & Parameters<typeof useWorkout>[1],
) {
  const clock: RunClock = { passed: run.seconds * 1000 }
  const ticking = useRunClock(clock, () => (run.seconds = passedSeconds(clock)))
  const sport = createSport({
    onStep({ detail }) {
      run.steps = detail.stepCount
      heard.stepped?.()
    },
  })

  const workout = useWorkout(() => (isCountingIn(run) ? undefined : { ...run, paused: true }), heard)

  function go() {
    run.paused = false
    ticking.start()
    sport.start(undefined, undefined, run.steps)
    heard.began?.()
  }
  function pause() {
    run.paused = true
    ticking.stop()
    sport.pause()
    heard.rested?.()
  }
  const countIn = useCountIn(run, heard.atGo ? { gone: go, lingers: 1 } : { begin: go })

  useScreenOn()
  onReady(() => {
    if (isCountingIn(run)) void countIn()
    else if (!run.paused) go()
  })
  onUnload(() => sport.stop())

  /** Pause and go on lie in the same place: the second tap of a hurried finger is not meant for the other. */
  const press = oneAtATime((act: () => void) => act(), 500)
  const end = oneAtATime(async () => {
    pause()
    await workout.end()
  })
  return { workout, go, pause, countIn, press, end }
}
