import { computed, reactive } from 'vue'
import { reasonOf, Refusal } from '@/core/failures'
import { sendLater } from '@/core/results'
import { runTotals, wayOf, type Told } from '@/core/results/ways'
import { takenUp } from '@/core/runs/workout'
import { KILOCALORIES_A_KILOMETRE, KILOMETRES_A_STEP } from '@/core/steps'
import { ask, busy } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { onBackPress, useDraft, usePage } from '@/platform/pages'
import { useCreation } from '@/ui/actions/creation'
import { once } from '@/ui/actions/guards'
import { clockText, paceText } from '@/ui/runs/run-clock'
import { useStepRun, type StepRun } from './step-run'

interface TreadmillRun extends StepRun {
  pace: string
  /** The totals that the servers knew before this run was sent, where they could be asked. */
  known?: string
  /** It may have arrived: from now on it can only be ended. */
  sent: boolean
}

const NO_PACE = '-'
/** In minutes for a kilometre: slower, nobody runs. */
const SLOWEST = 700

export const distanceText = (steps: number) => (steps * KILOMETRES_A_STEP).toFixed(2)
export const energyText = (distance: string) => (Number(distance) * KILOCALORIES_A_KILOMETRE).toFixed(2)

export function paceOf(seconds: number, distance: string) {
  const kilometres = Number(distance)
  const isMeasured = seconds > 0 && seconds / 60 < SLOWEST * kilometres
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
    sent: false,
    ...takenUp<TreadmillRun>(),
  })
  const distance = computed(() => distanceText(run.steps))
  const energy = computed(() => energyText(distance.value))

  const { id, go, pause, press, close } = useStepRun(run, {
    atGo: true,
    stepped: () => (run.pace = paceOf(run.seconds, distance.value)),
  })
  // A run is left at its end only.
  onBackPress(() => true)

  const told = () => ({ km: distance.value, time: String(run.seconds), power: energy.value })
  const create = useCreation((told: Told) => ({
    where: '运动历史记录',
    name: `run ${id}`,
    many: true,
    unique: true,
    async create() {
      run.sent = true
      await wayOf('treadmill')
        .save(told)
        .catch(error => {
          run.sent = error instanceof HttpFailure
          throw error
        })
      return '已保存'
    },
    async find() {
      const totals = await runTotals()
      run.known = JSON.stringify(totals)
      return String(totals.heats)
    },
    adds: Number(told.power),
  }))

  async function end() {
    pause()
    const done = busy('正在保存')
    try {
      if (!(await create(told()).finally(done))) throw new Refusal('如果运动历史记录里已经有这次运动，可以直接离开。')
      close()
      const { time, km, power } = told()
      relaunch('./treadmillEnd', { time, speed: run.pace, km, power, steps: run.steps })
    } catch (error) {
      const isLost = error instanceof HttpFailure
      if (!isLost && !(error instanceof Refusal)) throw error
      const again = await ask({
        title: run.sent ? '不确定有没有保存' : '没有保存',
        content: isLost ? error.reason : reasonOf(error),
        confirmText: '再试一次',
        cancelText: isLost ? '稍后自动保存' : '不保存离开',
      })
      if (again) return end()
      // The back key decides nothing: the run waits as it is.
      if (again === undefined) return
      close()
      if (isLost) sendLater('treadmill', told(), run.sent ? run.known : undefined)
      relaunch('./AIClass')
    }
  }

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
    end: once(end),
  })
}
