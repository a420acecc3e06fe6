import { computed, reactive } from 'vue'
import { distanceOf, energyOf } from '@/core/results/workout-results'
import { continuedWorkout } from '@/core/results/workout'
import { onBackPress, useDraft, usePage } from '@/platform/pages'
import { clockText } from '@/ui/runs/run-clock'
import { useGps } from './gps'
import { useStepRun, type StepRun } from './step-run'

/** A walk whose distance is computed from its steps. The servers get it only once it is over. */
export function useWalkSession() {
  const { replace, back } = usePage()
  const walk = useDraft<StepRun>({ countdown: 3, paused: false, seconds: 0, steps: 0, ...continuedWorkout<StepRun>() })

  const figures = computed(() => {
    const distance = distanceOf(walk.steps)
    return {
      distance,
      consume: energyOf(distance, 0),
      time: clockText(walk.seconds),
      steps: String(walk.steps),
    }
  })

  const gps = useGps()
  const { workout, pause, startCountdown, press, end } = useStepRun(walk, {
    began: gps.start,
    rested: gps.stop,
    next: '/pages/sport/results',
    show: () => replace('./results', {}, figures.value),
    leave: back,
  })

  onBackPress(() => {
    if (!walk.seconds) return false
    void workout.leave()
    return true
  })

  return reactive({
    walk,
    figures,
    level: gps.level,
    pause: () => press(pause),
    resume: () => press(startCountdown),
    end,
  })
}
