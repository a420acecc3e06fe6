import { computed, reactive, ref, shallowRef } from 'vue'
import { addon } from '@/core/api/addon'
import { isMeasurementAccepted, v1 } from '@/core/api/v1'
import { requestConfig } from '@/core/config'
import { inBackground, isExpected } from '@/core/api/failures'
import { parseRecord } from '@/core/api/records'
import { continuedWorkout, useWorkout } from '@/core/results/workout'
import { session } from '@/core/session/session'
import { ask, toast } from '@/platform/dialogs'
import { HttpFailure, tryLater } from '@/platform/http'
import { getLocation } from '@/platform/location'
import { onBackPress, onHide, onReady, onUnload, useDraft, usePage } from '@/platform/pages'
import { createStepUploader, type StepSample } from '@/platform/step-uploader'
import { useScreenOn } from '@/platform/system'
import { isCountingDown, NO_COUNTDOWN, useStartCountdown, type CountdownState } from '@/ui/runs/start-countdown'
import { oneAtATime } from '@/ui/actions/guards'
import { clockText, paceText, passedSeconds, useRunClock, type RunClock } from '@/ui/runs/run-clock'
import { useCoefficients } from './coefficients'
import { useUnfinishedWalk } from './earlier'
import { hasFinished } from './runner-entry'
import { STEP_PAGES } from './steps'

const QUIT_QUESTION = '你正在参加实时线上赛，结束运动将视为退出比赛。退出比赛将无法获得电子奖章，你确定要退出比赛吗？'
const REPORT_MS = 180_000
/** The countdown waits at most this long for the servers' reply about an unfinished walk. */
const EARLIER_PART_WAIT_MS = 2000

interface Group {
  title: string
  km: number
}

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
  const earlier = useUnfinishedWalk(kind, matchId)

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
        const about = kind.isMatch && { matchId, title: match.value.title }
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

  /** Asks whether to continue an unfinished walk, even if the servers report it only after the new walk has begun. */
  async function addUnfinished() {
    if (state.isTakenUp) return
    const left = await earlier.find()
    if (!isOpen || left === undefined) return
    state.isTakenUp = true
    const { phase } = state
    if (left) {
      ticking.stop()
      clock.passed += left.time * 1000
      state.time = passedSeconds(clock)
      state.steps += left.step
    } else state.waiting.push({ type: 'bind', time: 0, step: 0 })

    const isRestored = left && phase === 'idle' && !isCountingDown(state) && !kind.isMatch
    if (isRestored) toast('运动恢复')
    if (isRestored || phase !== 'idle') go()
    if (phase === 'paused') pause()
  }
  let isOpen = true
  let adding: Promise<void> | undefined
  const addUnfinishedOnce = () => (adding ??= addUnfinished().finally(() => (adding = undefined)))
  async function addUnfinishedSoon() {
    try {
      if (isOpen) await addUnfinishedOnce()
    } catch (error) {
      if (error instanceof HttpFailure) tryLater(addUnfinishedSoon)
      else if (!isExpected(error)) throw error
    }
  }

  /** Starts the countdown, but not while the user is asked whether to continue an unfinished walk. */
  async function beginAfter(isSettled: Promise<void>) {
    await Promise.race([isSettled, new Promise(resolve => setTimeout(resolve, EARLIER_PART_WAIT_MS))])
    await earlier.answered()
    if (isOpen) void startCountdown()
  }

  const match = shallowRef({ title: query.title ?? '', group: undefined as Group | undefined })
  const alldistance = computed(() => Number(match.value.group?.km) || 0)
  /** Loads the event, and retries while offline: its distance is needed to warn a runner who ends too early. */
  async function askForMatch() {
    try {
      const { match: about, order } = parseRecord(await addon.getOutuser({ match_id: matchId }), {
        match: { title: '' },
        order: { group: { title: '', km: 0 } },
      })
      const isExtra = await hasFinished(matchId)
      match.value = { title: about.title, group: order.group }
      // `isExtra`: whether the runner had finished the event before this run. Don't change it once this run was ended,
      // as the servers may then count this very run as the finish.
      if (!workout.isEnded()) state.isExtra = isExtra
    } catch (error) {
      if (!(error instanceof HttpFailure)) throw error
      if (isOpen) tryLater(askForMatch)
    }
  }

  const weather = ref<{ temp: number; aqi_value: number; icon: number }>()
  const accuracy = ref<number>()
  async function lookAtWeather() {
    const { coords } = await getLocation({ highAccuracy: true })
    accuracy.value = coords.accuracy
    const { longitude: lng, latitude: lat } = coords
    weather.value = parseRecord(await v1.getWeatherNow({ lng, lat, reset: 0 }), { temp: 0, aqi_value: 0, icon: 0 })
  }

  useScreenOn()
  onReady(() => {
    const { phase } = state
    if (workout.isEnded()) return
    if (phase !== 'idle') go()
    // After a reload, pause again. This also reports the walk, as the servers may not have all of it.
    if (phase === 'paused') pause()
    const isSettled = addUnfinishedSoon()
    if (!kind.isMatch) return
    if (phase === 'idle') void beginAfter(isSettled)
    void askForMatch()
    void inBackground(lookAtWeather).catch(() => {})
  })
  onHide(() => state.phase === 'under way' && uploader.report())
  onUnload(() => {
    isOpen = false
    if (state.phase === 'under way') uploader.report()
    uploader.stop()
  })

  async function end() {
    if (state.phase === 'under way') pause()
    const isShort = kind.isMatch && !state.isExtra && kilometres.value < alldistance.value
    if (isShort && !(await ask({ content: QUIT_QUESTION, confirmText: '确认', cancelText: '暂不' }))) return
    // Wait for reports that are still being sent: after the save, they would make the walk unfinished again.
    await uploader.settle()
    await workout.end()
  }

  return reactive({
    kind,
    state,
    figures,
    match,
    weather,
    accuracy,
    part: computed(() => (alldistance.value ? Math.min(kilometres.value / alldistance.value, 1) : 0)),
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
