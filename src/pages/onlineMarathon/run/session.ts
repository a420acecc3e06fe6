import { computed, ref, toRaw } from 'vue'
import { addon } from '@/core/api/addon'
import { inBackground, SignInNeeded } from '@/core/api/failures'
import { parseRecord } from '@/core/api/records'
import type { Weather } from '@/core/places/weather'
import { isWorthSending, sendRunSoFar } from '@/core/runs/send-run'
import { toast } from '@/platform/dialogs'
import type { Position } from '@/platform/location'
import { onReady, onShow, usePage } from '@/platform/pages'
import { askForMotion } from '@/platform/sensors'
import { steadyNow } from '@/platform/steady-clock'
import { useScreenOn } from '@/platform/system'
import { oneAtATime } from '@/ui/actions/guards'
import type { Point } from '@/ui/maps/geometry'
import { passedMs, passedSeconds, useRunClock, type RunClock } from '@/ui/runs/run-clock'
import { useSignal } from '@/ui/runs/signal'
import { NO_COUNTDOWN, useStartCountdown } from '@/ui/runs/start-countdown'
import { useCoefficients } from './coefficients'
import { useRunEnding } from './ending'
import { figuresOf, RUN_PAGES } from './kinds'
import { useProgress } from './progress'
import { usePrompts } from './prompts'
import { useRunnerEntry } from './runner-entry'
import { useRunSensors } from './sensors'
import { useStoredRun } from './stored-run'

const WEAK_ACCURACY_M = 50
const barsFor = (accuracy?: number) =>
  accuracy === undefined || accuracy >= 2 * WEAK_ACCURACY_M ? 1 : accuracy >= WEAK_ACCURACY_M ? 2 : 3

/** Rounds a coordinate to about a tenth of a metre: positions aren't more exact. */
const rounded = (degrees: number) => Math.round(degrees * 1e6) / 1e6

/** A run of an online race, from the countdown until it is uploaded. */
export function useMatchRun() {
  const { query, route: page, back } = usePage()
  const { matchId = '' } = query
  const kind = RUN_PAGES[page.path.split('/').at(-1)!]

  const stored = useStoredRun(matchId, !!kind.isRoute)
  const { run, state, recorder } = stored
  const entry = useRunnerEntry(matchId)
  const progress = useProgress(kind, stored, entry)
  const coefficients = useCoefficients()
  const prompts = usePrompts(kind, run)
  const signal = useSignal(() => {}, { barsFor })
  const sensors = useRunSensors(kind, run, hear)

  const figures = computed(() => figuresOf(state.ended ?? run, coefficients.kll_modulus))

  const clock: RunClock = { passed: run.time * 1000 }
  const ticking = useRunClock(clock, () => {
    run.time = passedSeconds(clock)
    if (kind.isIphone && !state.ended) noteProgress()
    stored.store()
  })

  /**
   * Called every second, on iPhones only. Does one thing at a time: a kilometre that ends at half the distance, or at the
   * end of a route, is announced a second later.
   */
  function noteProgress() {
    const goal = entry.alldistance.value
    if (!run.totalVoice && progress.part.value === 1) {
      run.totalVoice = true
      if (!kind.isRoute) void saveFinish()
    } else if (!run.halfVoice && goal && run.distance >= goal / 2) run.halfVoice = true
    else prompts.kilometres()
  }

  /** Uploads the run so far: the finish then can't get lost while the runner goes on. */
  async function saveFinish() {
    if (!isWorthSending(run, recorder.fixes)) return
    prompts.finish()
    try {
      await sendRunSoFar({ ...toRaw(run) })
      run.saved = true
    } catch (error) {
      // Don't interrupt a run for a sign-in: at its end, all of it is uploaded anyway.
      if (!(error instanceof SignInNeeded)) throw error
    }
  }

  /** Records a position, unless the runner stands still. */
  function hear({ coords }: Position, isStanding: boolean) {
    const isWeak = coords.accuracy >= WEAK_ACCURACY_M
    signal.hear(coords.accuracy)
    if (isWeak) prompts.weakSignal()
    if (isStanding) return
    void lookAtWeather(coords)

    const now = steadyNow()
    const fix = {
      latitude: rounded(coords.latitude),
      longitude: rounded(coords.longitude),
      time: Math.floor(now / 1000),
      at: Math.round(passedMs(clock, now) / 100) / 10,
    }
    const passed = recorder.add(fix)
    // `Date.now`, not the steady clock: when the app starts next time, it compares this time with `Date.now`.
    run.lastTimestamp = Math.floor(Date.now() / 1000)
    stored.store()

    for (const { retreat_rule } of passed) prompts.say(retreat_rule)
    if (!isWeak) prompts.checkRoute(fix, recorder.route)
  }

  const weather = ref<Weather>()
  const lookAtWeather = oneAtATime(async ({ latitude: lat, longitude: lng }: Point) => {
    if (weather.value) return
    await inBackground(async () => {
      weather.value = parseRecord(await addon.getWeather({ lat, lng }), { weather: '', temp: '' })
    })
  }, 60_000)

  function go() {
    state.paused = false
    ticking.start()
    sensors.start()
  }

  function rest() {
    ticking.stop()
    sensors.stop()
    recorder.endStretch()
    signal.rest()
  }

  const ending = useRunEnding({ kind, stored, entry, progress, figures, go, rest })

  /** Acts only if this run is ours: another tab may record it, or may have sent it meanwhile. */
  async function begin(act: () => unknown = go) {
    if (await stored.isOurs) return act()
    if (state.ended) return ending.showResult()
    toast('这次比赛正在另一个窗口里记录，或者已经上传')
    back()
  }
  const startCountdown = useStartCountdown(state, { begin: () => void begin() })

  useScreenOn()
  onReady(() => {
    void entry.ask()
    if (state.ended) Object.assign(state, { countdown: NO_COUNTDOWN, paused: !kind.isRoute })
    else if (!stored.isReload) void startCountdown()
    else if (!state.paused) void begin()
  })
  let wasEnded = !!state.ended
  onShow(() => {
    // The run was already ended: upload it now, or only show its result if it has been uploaded. Not before the page
    // shows, as the user may have to sign in first.
    if (wasEnded) void begin(ending.end)
    wasEnded = false
  })

  /** The buttons to pause and to continue lie in the same place: a double tap must not press both. */
  const press = oneAtATime((act: () => void) => act(), 500)

  return {
    kind,
    run,
    state,
    recorder,
    figures,
    entry,
    signal,
    weather,
    part: progress.part,
    end: ending.end,
    pause: () =>
      press(() => {
        state.paused = true
        rest()
        stored.store()
      }),
    resume: () =>
      press(() => {
        askForMotion()
        stored.takeBack()
        void begin()
      }),
  }
}
export type MatchRun = ReturnType<typeof useMatchRun>
