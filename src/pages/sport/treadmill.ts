import { computed, reactive } from 'vue'
import { distanceOf, energyOf } from '@/core/results/workout-results'
import { continuedWorkout } from '@/core/results/workout'
import { onBackPress, useDraft, usePage } from '@/platform/pages'
import { clockText, paceText } from '@/ui/runs/run-clock'
import { useStepRun, type StepRun } from './step-run'

interface TreadmillRun extends StepRun {
  pace: string
}

const NO_PACE = '-'
/** No pace is shown for a run that is slower than this. */
const SLOWEST_MINUTES_PER_KM = 700

export function paceOf(seconds: number, distance: string) {
  const kilometres = Number(distance)
  const isMeasured = seconds > 0 && seconds / 60 < SLOWEST_MINUTES_PER_KM * kilometres
  return isMeasured ? paceText(kilometres, seconds) : NO_PACE
}

/** A run on a treadmill, where the phone measures steps only. */
export function useTreadmill() {
  const { relaunch } = usePage()
  const run = useDraft<TreadmillRun>({
    countdown: 3,
    paused: false,
    seconds: 0,
    steps: 0,
    pace: '—',
    ...continuedWorkout<TreadmillRun>(),
  })
  const distance = computed(() => distanceOf(run.steps))
  const energy = computed(() => energyOf(distance.value))

  const { go, pause, press, end } = useStepRun(run, {
    atGo: true,
    next: '/pages/sport/treadmillEnd',
    show: () =>
      relaunch('./treadmillEnd', {
        time: run.seconds,
        speed: paceOf(run.seconds, distance.value),
        km: distance.value,
        power: energy.value,
        steps: run.steps,
      }),
    leave: () => relaunch('./AIClass'),
    stepped: () => (run.pace = paceOf(run.seconds, distance.value)),
  })
  // The back key does nothing: a run is only left by ending it.
  onBackPress(() => true)

  return reactive({
    run,
    distance,
    tiles: computed(() => [
      { title: '当前配速', value: run.pace },
      { title: '用时', value: clockText(run.seconds) },
      { title: '消耗(千卡)', value: energy.value },
    ]),
    pause: () => press(pause),
    resume: () => press(go),
    end,
  })
}
