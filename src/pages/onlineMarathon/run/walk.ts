import { computed, reactive } from 'vue'
import { isMeasurementAccepted } from '@/core/api/v1'
import { requestConfig } from '@/core/config'
import { continuedWorkout, useWorkout } from '@/core/results/workout'
import { session } from '@/core/session/session'
import { ask, toast } from '@/platform/dialogs'
import { onBackPress, onHide, onReady, onUnload, useDraft, usePage } from '@/platform/pages'
import { createStepUploader, type StepSample } from '@/platform/step-uploader'
import { useScreenOn } from '@/platform/system'
import { isCountingDown, NO_COUNTDOWN, useStartCountdown, type CountdownState } from '@/ui/runs/start-countdown'
import { oneAtATime } from '@/ui/actions/guards'
import { clockText, paceText, passedSeconds, useRunClock, type RunClock } from '@/ui/runs/run-clock'
import { useCoefficients } from './coefficients'
import { useUnfinishedWalk } from './earlier'
import { useStepEvent } from './step-event'
import { STEP_PAGES } from './steps'

const QUIT_QUESTION = '你正在参加实时线上赛，结束运动将视为退出比赛。退出比赛将无法获得电子奖章，你确定要退出比赛吗？'
const REPORT_MS = 180_000

interface Walk extends CountdownState {
  phase: 'idle' | 'under way' | 'paused'
  time: number
  steps: number
  /**
   * False until the servers were asked for an unfinished walk, and the user has decided whether to continue it. Before
   * that, no reports are sent.
   */
  isTakenUp: boolean
  /** Whether the runner had finished the event before: this run then wins no medal. */
  isExtra: boolean
  /** Numbers of steps, with their times, that couldn't be sent yet. */
  waiting: (StepSample & { type?: 'bind' })[]
}

/**
 * A walk, or an event's run, whose distance is computed from steps alone. While it is unfinished, the phone stores it.
 * The servers store the part that was reported to them.
 */
export function useStepSession() {
  const { query, route, replace, back } = usePage()
  const { matchId = query.id ?? '' } = query
  const kind = STEP_PAGES[route.path.split('/').at(-1)!]

  /** There is no countdown at first: a walk waits until the user starts it. */
  const state = useDraft<Walk>(
    {
      countdown: NO_COUNTDOWN,
      phase: 'idle',
      time: 0,
      steps: 0,
      isTakenUp: false,
      isExtra: false,
      waiting: [],
      ...continuedWorkout<Walk>(),
    },
    'walk',
  )
  const event = useStepEvent(matchId, query.title, hasFinished => {
    // `isExtra`: whether the runner had finished the event before this run. Don't change it once this run was ended, as
    // the servers may then count this very run as the finish.
    if (!workout.isEnded()) state.isExtra = hasFinished
  })

  const coefficients = useCoefficients()
  const kilometres = computed(() => state.steps * coefficients.jl_modulus)
  const figures = computed(() => ({
    distance: kilometres.value.toFixed(2),
    pace: state.steps ? paceText(kilometres.value, state.time) : "00'00''",
    time: clockText(state.time),
    calories: (kilometres.value * coefficients.kll_modulus).toFixed(2),
  }))

  const workout = useWorkout(
    () => (state.phase === 'idle' ? undefined : { ...state, phase: 'paused', countdown: NO_COUNTDOWN }),
    {
      show(saved) {
        const { time, steps } = state
        const { distance, pace, calories } = figures.value
        const updatetime = saved?.time ?? Date.now() / 1000
        const walked = { shareId: saved?.id, time, steps, distance, pace, calories, updatetime }
        const about = kind.isMatch && { matchId, title: event.match.value.title }
        // Only the run that finished the event shows the medal, not a later one.
        replace(
          './scoreSettlement',
          { ...walked, ...about },
          { workout: workout.id, mayWin: !state.isExtra || undefined },
        )
      },
      next: '/pages/onlineMarathon/scoreSettlement',
      leave: back,
    },
  )
  onBackPress(() => {
    if (state.phase === 'idle') return false
    void workout.leave()
    return true
  })

  const clock: RunClock = { passed: state.time * 1000 }
  const ticking = useRunClock(clock, () => (state.time = passedSeconds(clock)))
  const uploader = createStepUploader(
    { onStep: ({ detail }) => (state.steps = detail.stepCount), isTaken: isMeasurementAccepted },
    state.waiting,
  )

  /** Starts or continues to count time and steps, even while offline: reports that can't be sent now are sent later. */
  function go() {
    state.phase = 'under way'
    ticking.start()
    // A report would replace an unfinished walk that the servers have stored. So send none until the user has decided
    // whether to continue that walk.
    const address = state.isTakenUp ? requestConfig.baseUrl + kind.path(matchId) : ''
    uploader.start(address, () => session.vuex_token, state.steps, state.time, REPORT_MS)
  }
  function pause() {
    state.phase = 'paused'
    ticking.stop()
    uploader.report()
    uploader.pause()
  }

  const startCountdown = useStartCountdown(state, { begin: go })

  /**
   * Goes on, or pauses again: after a reload, and once reports may be sent. A pause also sends one, as the servers may
   * not have the whole walk.
   */
  function carryOn() {
    const { phase } = state
    if (phase !== 'idle') go()
    if (phase === 'paused') pause()
  }

  /** `left`: the unfinished walk that the user continues, if any. The new walk may have begun by now. */
  const offerUnfinished = useUnfinishedWalk(kind, matchId, state, left => {
    if (left) {
      clock.passed += left.time * 1000
      state.time = passedSeconds(clock)
      state.steps += left.step
    } else state.waiting.push({ type: 'bind', time: 0, step: 0 })
    // Nobody has to start a continued walk again. An event's run begins with a countdown in any case.
    if (left && state.phase === 'idle' && !isCountingDown(state) && !kind.isMatch) {
      toast('运动恢复')
      go()
    } else carryOn()
  })

  useScreenOn()
  onReady(async () => {
    if (workout.isEnded()) return
    const isNew = state.phase === 'idle'
    carryOn()
    const mayBegin = offerUnfinished()
    if (!kind.isMatch) return
    event.load()
    if (isNew && (await mayBegin)) void startCountdown()
  })
  onHide(() => state.phase === 'under way' && uploader.report())
  onUnload(() => {
    if (state.phase === 'under way') uploader.report()
    uploader.stop()
  })

  async function end() {
    if (state.phase === 'under way') pause()
    const isShort = !state.isExtra && kilometres.value < event.alldistance.value
    if (isShort && !(await ask({ content: QUIT_QUESTION, confirmText: '确认', cancelText: '暂不' }))) return
    // Wait for reports that are still being sent: after the save, they would make the walk unfinished again.
    await uploader.settle()
    await workout.end()
  }

  return reactive({
    kind,
    state,
    figures,
    match: event.match,
    weather: event.weather,
    accuracy: event.accuracy,
    part: computed(() => (event.alldistance.value ? Math.min(kilometres.value / event.alldistance.value, 1) : 0)),
    /**
     * Starts a plain walk with a countdown. A paused walk also continues with one, for example after the servers have
     * refused to save it.
     */
    start: startCountdown,
    pause,
    resume: go,
    end: oneAtATime(end),
    back,
  })
}
