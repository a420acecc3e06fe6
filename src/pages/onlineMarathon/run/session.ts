import { computed, ref, shallowReactive, shallowRef, toRaw, watch } from 'vue'
import { addon } from '@/core/api/addon'
import { inBackground, SignInNeeded } from '@/core/api/failures'
import { parseRecord } from '@/core/api/records'
import { isWorthSending, sendRunSoFar } from '@/core/runs/send-run'
import { lockRun, isRunStored, newRun, storedRuns, storeRun } from '@/core/runs/stored'
import { endAbandonedRuns } from '@/core/runs/unfinished'
import { session } from '@/core/session/session'
import type { Weather } from '@/core/places/weather'
import { toast } from '@/platform/dialogs'
import { clearWatch, getLocation, watchLocation, type Position } from '@/platform/location'
import { onReady, onUnload, useDraft, usePage } from '@/platform/pages'
import { askForMotion, startSteps, stopSteps, watchMotionState } from '@/platform/sensors'
import { steadyNow } from '@/platform/steady-clock'
import { useScreenOn } from '@/platform/system'
import { isCountingDown, NO_COUNTDOWN, useStartCountdown, type CountdownState } from '@/ui/runs/start-countdown'
import { oneAtATime } from '@/ui/actions/guards'
import { passedSeconds, useRunClock, type RunClock } from '@/ui/runs/run-clock'
import { useSignal } from '@/ui/runs/signal'
import { useCoefficients } from './coefficients'
import { useRunEnding, type Ending } from './ending'
import { nearestOnRoute, type Point } from '@/ui/maps/geometry'
import { figuresOf, RUN_PAGES } from './kinds'
import { usePrompts } from './prompts'
import { createRecorder } from './recorder'
import { useRunnerEntry } from './runner-entry'

const WEAK_ACCURACY_M = 50
const barsFor = (accuracy?: number) =>
  accuracy === undefined || accuracy >= 2 * WEAK_ACCURACY_M ? 1 : accuracy >= WEAK_ACCURACY_M ? 2 : 3
const OFF_ROUTE_M = 20
/** In m/s. Positions with a higher speed count even if the phone feels no motion, for example in a wheelchair. */
const MOVING_SPEED = 1

/** Rounds a coordinate to about a tenth of a metre: positions aren't more exact. */
const rounded = (degrees: number) => Math.round(degrees * 1e6) / 1e6

/** A run of an online race, from the countdown until it is uploaded. */
export function useMatchRun() {
  const { query, handed, route: page, back } = usePage()
  const { matchId = '' } = query
  const kind = RUN_PAGES[page.path.split('/').at(-1)!]

  const state = useDraft<CountdownState & Ending & { id: number; paused: boolean; locked: boolean }>(
    { id: 0, countdown: 3, paused: false, locked: false },
    'run',
  )

  const runs = storedRuns()
  // The run of this page before a reload, or one that the user has chosen to continue. Otherwise, a new run begins.
  const found = runs.find(({ id }) => id === (state.id || Number(handed.takenUp)))
  // If a run was ended and is no longer stored, it was uploaded while this page was reloaded. Take it from the page's
  // draft, so that its result can be shown.
  const earlierRun = found ?? toRaw(state.ended)
  state.ended = earlierRun?.ended === undefined ? undefined : { ...earlierRun }
  const run = shallowReactive({ ...(earlierRun ?? newRun(matchId, !!kind.isRoute)) })
  /** Lock on the run against other tabs. Waits up to 5 s, as the old page may release it late after a reload. */
  const held = lockRun(run, 5000)

  const isReload = state.id === run.id && !isCountingDown(state)
  state.id = run.id

  const recorder = createRecorder(run)
  const coefficients = useCoefficients()
  const prompts = usePrompts()
  const signal = useSignal(() => {}, { barsFor })
  const weather = ref<Weather>()
  /** Centre of the map. */
  const centre = shallowRef<Point | undefined>(recorder.fixes.at(-1))

  const entry = useRunnerEntry(matchId)
  const { alldistance } = entry
  const follow = () => kind.isRoute && recorder.follow(entry.route.value)

  const whole = computed(() => run.distance + (run.credited ?? 0))
  const figures = computed(() => figuresOf(state.ended ?? run, coefficients.kll_modulus))

  const keep = () => {
    run.owner ??= session.vuex_user.id
    if (recorder.fixes.length && !state.ended) storeRun({ ...toRaw(run) })
  }

  const clock: RunClock = { passed: run.time * 1000 }
  const ticking = useRunClock(clock, () => {
    run.time = passedSeconds(clock)
    if (kind.isIphone && !state.ended) speak()
    keep()
  })

  let announced = Math.floor(run.distance)
  function speak() {
    const goal = alldistance.value
    const kilometres = Math.floor(run.distance)
    if (goal && !run.totalVoice && whole.value >= goal) {
      run.totalVoice = true
      // Along a route, the goal isn't announced. The next call, a second later, announces the last kilometre.
      if (kind.isRoute) return
      announced = kilometres
      void saveSoFar()
    } else if (goal && !run.halfVoice && run.distance >= goal / 2) run.halfVoice = true
    else if (kilometres > announced) {
      announced = kilometres
      prompts.say(`你已经完成${kilometres}公里，用时${Math.floor(run.time / 60)}分钟${run.time % 60}秒`)
    }
  }

  /** Uploads the run once the event's distance is reached. The finish then can't get lost while the runner goes on. */
  async function saveSoFar() {
    if (!isWorthSending(run, recorder.fixes)) return
    void prompts.complete()
    try {
      await sendRunSoFar({ ...toRaw(run) })
      run.saved = true
    } catch (error) {
      // Don't interrupt a run for a sign-in: at its end, all of it is uploaded anyway.
      if (!(error instanceof SignInNeeded)) throw error
    }
  }

  let watching: number | undefined
  let starts = true
  let isStill = false
  let stopFeeling = () => {}

  function hear({ coords }: Position) {
    const isWeak = !(coords.accuracy < WEAK_ACCURACY_M)
    signal.hear(coords.accuracy)
    if (kind.isIphone && isWeak && run.time > 10) void prompts.weakSignal()
    if (isStill && !(Number(coords.speed) > MOVING_SPEED)) return
    void lookAtWeather(coords)

    const now = steadyNow()
    const fix = {
      latitude: rounded(coords.latitude),
      longitude: rounded(coords.longitude),
      time: Math.floor(now / 1000),
      at: Math.round((clock.passed + now - (clock.since ?? now)) / 100) / 10,
    }
    const passed = recorder.add(starts ? { ...fix, starts } : fix)
    starts = false
    centre.value ??= fix
    // `Date.now`, not the steady clock: when the app starts next time, it compares this time with `Date.now`.
    run.lastTimestamp = Math.floor(Date.now() / 1000)
    keep()

    if (!kind.isIphone || !kind.isRoute) return
    for (const { retreat_rule } of passed) if (retreat_rule) prompts.say(retreat_rule)
    const route = entry.route.value
    if (!isWeak && route.length && nearestOnRoute(fix, route).metres > OFF_ROUTE_M) void prompts.offRoute()
  }

  const lookAtWeather = oneAtATime(async ({ latitude: lat, longitude: lng }: Point) => {
    if (weather.value) return
    await inBackground(async () => {
      weather.value = parseRecord(await addon.getWeather({ lat, lng }), { weather: '', temp: '' })
    })
  }, 60_000)

  function go() {
    state.paused = false
    ticking.start()
    if (watching !== undefined) return
    starts = true
    watching = watchLocation({ highAccuracy: true, maximumAge: 3000 }, hear)
    if (!kind.isIphone) return
    const before = run.steps
    startSteps(counted => (run.steps = before + counted))
    // Without a route, ignore slow positions while the phone feels no motion. Along a route, all positions count.
    if (!kind.isRoute) stopFeeling = watchMotionState(motion => (isStill = motion === 'stationary'))
  }

  function rest() {
    ticking.stop()
    if (watching !== undefined) clearWatch(watching)
    watching = undefined
    signal.rest()
    stopSteps()
    stopFeeling()
    isStill = false
  }

  const ending = useRunEnding({ state, kind, run, recorder, entry, whole, coefficients, held, rest, goOn: go })

  /** False if another tab records this run, or has sent it before this page got the lock. */
  const isMine = held.then(release => !!release && (!earlierRun || isRunStored(run.id)))
  async function begin(act: () => unknown = go) {
    if (await isMine) return act()
    if (state.ended) return ending.showResult(state.ended)
    toast('这次比赛正在另一个窗口里记录，或者已经上传')
    back()
  }
  const startCountdown = useStartCountdown(state, { begin: () => void begin() })

  // Changes `run`, but doesn't store it, as another tab may be recording this run. If this tab records it, the clock
  // stores it within a second.
  watch(
    entry.data,
    () => {
      follow()
      if (kind.isRoute || !entry.isCumulative.value) return
      // `credited` is the distance of the user's earlier runs. Keep the stored value if this run was continued or has
      // been uploaded before: the servers' value may then include part of this run.
      if (run.credited === undefined || !(found || run.saved)) run.credited = entry.credited.value
    },
    { immediate: true },
  )

  useScreenOn()
  onReady(() => {
    void entry.ask()
    if (found) void endAbandonedRuns(runs.filter(other => other !== found))
    if (state.ended) {
      // The run was already ended: upload it now, or only show its result if it has been uploaded.
      Object.assign(state, { countdown: NO_COUNTDOWN, paused: !kind.isRoute })
      void begin(ending.end)
    } else if (!isReload) void startCountdown()
    else if (!state.paused) void begin()
  })
  onUnload(() => {
    rest()
    void held.then(release => release?.())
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
    centre,
    /** Centres the map on the runner. */
    lookAtRunner() {
      centre.value = recorder.stretches.at(-1)?.at(-1) ?? centre.value
    },
    /** Share of the event's distance that is done, from 0 to 1. */
    part: computed(() => (alldistance.value ? Math.min(whole.value / alldistance.value, 1) : 0)),
    end: ending.end,
    pause: () =>
      press(() => {
        state.paused = true
        rest()
        keep()
      }),
    resume: () =>
      press(() => {
        askForMotion()
        ending.takeBack()
        void begin()
      }),
    async locate() {
      const here = await getLocation({ highAccuracy: true }).catch(() => undefined)
      if (here) centre.value = { ...here.coords }
    },
  }
}
export type MatchRun = ReturnType<typeof useMatchRun>
