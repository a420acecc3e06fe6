import { computed, reactive } from 'vue'
import { addon } from '@/core/api/addon'
import { orBlank } from '@/core/records'
import { takenUp } from '@/core/runs/workout'
import { KILOCALORIES_A_KILOMETRE, KILOMETRES_A_STEP } from '@/core/steps'
import { busy } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { onBackPress, useDraft, usePage } from '@/platform/pages'
import { useCreation } from '@/ui/actions/creation'
import { once } from '@/ui/actions/guards'
import { clockText } from '@/ui/runs/run-clock'
import { useGps } from './gps'
import { useStepRun, type StepRun } from './step-run'

interface Walk extends StepRun {
  /** It may have arrived: from now on it can only be ended. */
  sent: boolean
}

/** A walk whose way follows from its steps. The servers hear of it when it is over. */
export function useWalk() {
  const { replace } = usePage()
  const walk = useDraft<Walk>({ countdown: 3, paused: false, seconds: 0, steps: 0, sent: false, ...takenUp<Walk>() })

  const figures = computed(() => {
    const kilometres = walk.steps * KILOMETRES_A_STEP
    return {
      distance: kilometres.toFixed(2),
      consume: String(Math.round(kilometres * KILOCALORIES_A_KILOMETRE)),
      time: clockText(walk.seconds),
      steps: String(walk.steps),
    }
  })

  const gps = useGps()
  const { id, pause, countIn, press, close, leave } = useStepRun(walk, { began: gps.start, rested: gps.stop })

  onBackPress(() => {
    if (!walk.seconds) return false
    void leave()
    return true
  })

  const save = useCreation((walked: { time: number; distance: string; steps: string; consume: string }) => ({
    where: '徒步总里程',
    name: `walk ${id}`,
    many: true,
    unique: true,
    async create() {
      walk.sent = true
      await addon.endWalkTest(walked).catch(error => {
        walk.sent = error instanceof HttpFailure
        throw error
      })
      return '已保存'
    },
    /** All steps that the servers know of: none before the first walk. */
    find: async () => String((await orBlank(addon.getWalkIndex(), { steps: 0 })).steps),
    adds: Number(walked.steps),
  }))

  async function end() {
    pause()
    const done = busy('正在保存')
    try {
      const { distance, steps, consume } = figures.value
      if (!(await save({ time: walk.seconds, distance, steps, consume }))) return
      close()
      replace('./results', {}, figures.value)
    } finally {
      done()
    }
  }

  return reactive({
    walk,
    figures,
    level: gps.level,
    pause: () => press(pause),
    resume: () => press(countIn),
    end: once(end),
  })
}
