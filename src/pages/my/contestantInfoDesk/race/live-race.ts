import { computed, reactive, shallowRef, watch } from 'vue'
import { UNKNOWN } from '@/core/values/decimal'
import { reportFinish } from '@/core/raceday/race-finishes'
import { timeToTimestamp } from '@/core/values/dates'
import { session } from '@/core/session/session'
import { onHide, onShow, useWindow } from '@/platform/pages'
import { useScreenOn } from '@/platform/system'
import { useRepeat } from '@/ui/actions/repeat'
import { useNow } from '@/ui/page/clock'
import { nearestSpot, spotIndexToTell, type RaceSpot } from './course'
import { useDistance } from './distance'
import { energyOf, readRaceTime, minutesOf, paceText, raceTimeAt, timeNow } from './figures'
import { useRunnerPosition } from './runner-position'
import { endReasonOf, useRace } from './race'
import { useRaceReporting, type ReportedFigures } from './reports'
import { chosenVoice } from './voice'

/**
 * How the page `runing` differs from the panel over the map of `gaming`. `every`: seconds between reports.
 * `weatherWithin`: how near (km) a spot must be for its weather to be shown.
 */
const SCREEN_SETTINGS = {
  page: { every: 10, unknown: '--', weatherWithin: Infinity },
  panel: { every: 1, unknown: '-', weatherWithin: 0.05 },
}

/** When the page shows again, a position updates the distance at once only if it is this new and this exact. */
const INSTANT_MAX_AGE_MS = 5000
const INSTANT_ACCURACY_M = 30

interface RaceHandlers {
  /** Called at most once, with the spot whose weather is to be shown. */
  spot(spot: RaceSpot): void
  /** Reads a text aloud. If it returns false, the text is tried again. */
  voice(content: string): boolean | Promise<boolean>
}

/**
 * Follows the runner's race while its page shows: measures the distance, reports it to the servers, and has texts read
 * aloud at spots of the course.
 */
export function useLiveRace(kind: keyof typeof SCREEN_SETTINGS, heard: RaceHandlers) {
  const { every, unknown, weatherWithin } = SCREEN_SETTINGS[kind]
  const isPage = kind === 'page'
  const window = useWindow()
  const race = useRace()
  const state = reactive({
    distanceNum: 0 as number | string,
    speed: "0'00''",
    consume: 0 as number | string,
    altitude: 0,
    up: 0,
    down: 0,
    heartRate: '' as number | '',
    matchDist: 0,
    /** Text that says why the race has ended for the runner: finished, quit, or over for everybody. Empty before. */
    ended: '' as ReturnType<typeof endReasonOf>,
  })
  const runner = useRunnerPosition()
  const { here } = runner
  const now = useNow()
  const isConnected = shallowRef(false)
  const clock = shallowRef(race.read('raceClock'))
  /** The moment at which the race time is read: now or, once the race has ended for the runner, its end. */
  const time = () => race.read('endedAt') ?? Date.now()
  const minutes = () => clock.value && minutesOf(clock.value, time())
  /**
   * When the runner started (ms): by the race time or, until the servers have sent that, by the race's official start.
   */
  const startedAt = () => {
    const passed = minutes()
    return passed === undefined
      ? timeToTimestamp(race.data.game_start_time) || Date.now()
      : Date.now() - passed * 60_000
  }

  let spots: RaceSpot[] = []
  let measured = here.value
  /** The runner's position when the page was hidden; undefined once a newer one has updated the distance. */
  let placeWhenHidden: typeof here.value
  onHide(() => (placeWhenHidden = here.value))

  onShow(showKept)
  function showKept() {
    spots = race.read('spot') ?? []
    clock.value = race.read('raceClock')
    const distance = race.read('distanceNum')
    Object.assign(state, {
      distanceNum: Number(distance) > 0 ? distance : state.distanceNum,
      speed: race.read('speed') ?? state.speed,
      consume: race.read('consume') ?? state.consume,
      matchDist: Number(race.data.distance),
      ...race.read('lift'),
    })
    findEnd()
  }
  watch(() => race.data.game_status, findEnd)
  useScreenOn(() => !state.ended)

  function findEnd() {
    state.ended = endReasonOf(race)
    // The last race time from the servers counts as the end, not the present time: the page may be reopened a day later.
    if (state.ended && !race.read('endedAt')) race.write('endedAt', clock.value?.at ?? Date.now())
  }

  /**
   * Stops the race time at the moment when the runner arrived, even if they confirm the finish later. Otherwise the
   * servers would get a wrong finishing time, as they calculate it from the pace.
   */
  function stopClock(at = Date.now()) {
    race.write('endedAt', at)
    clock.value &&= raceTimeAt(clock.value, at)
    race.write('raceClock', clock.value)
  }

  const distance = useDistance(startedAt, {
    isNeeded: () => !state.ended,
    timeAt: at => clock.value && Object.values(timeNow(raceTimeAt(clock.value, at), at)).join(':'),
    changed() {
      spots = race.read('spot') ?? []
      void measuring.now()
    },
  })

  function caclConsume() {
    state.consume = clock.value ? energyOf(Number(state.distanceNum)) : unknown
    if (clock.value) race.write('consume', Number(state.consume))
  }

  function caclcSpeed() {
    const passed = minutes()
    if (passed === undefined) state.speed = unknown
    else if (Number(state.distanceNum) > 0) {
      state.speed = paceText(passed, Number(state.distanceNum))
      race.write('speed', state.speed)
    }
  }

  const measuring = useRepeat(
    function calcData() {
      if (state.ended) return
      const sighting = [measured, placeWhenHidden].includes(here.value) ? undefined : runner.sighting()
      if (sighting) [measured, placeWhenHidden] = [here.value, undefined]
      distance.getRecent(sighting)
      state.distanceNum = race.read('distanceNum') ?? state.distanceNum
      const hasFinished = race.hasCovered()
      if (hasFinished) stopClock(race.read('progress')?.arrivedAt)
      caclConsume()
      caclcSpeed()
      if (!hasFinished) return
      reportFinish({ ...player(), ...figures() })
      findEnd()
    },
    { every: 10 },
  )
  // Measures again with the same position once the race time is known. If the race began earlier than planned, the
  // runner may have come further than seemed possible.
  watch(
    () => !!here.value && !!clock.value,
    () => {
      measured = undefined
      if (window.visible) void measuring.now()
    },
  )
  // When the page shows again, the first new and exact position updates the distance at once, as runners only glance at
  // their phone. Older or rougher positions wait for the next round of `measuring`.
  watch(here, () => {
    const { heardAt = 0 } = runner.sighting(INSTANT_ACCURACY_M) ?? {}
    if (placeWhenHidden && clock.value && Date.now() - heardAt < INSTANT_MAX_AGE_MS) void measuring.now()
  })

  const stopWaiting = watch(
    here,
    place => {
      const known = race.read('spot')
      if (!place || !known) return
      queueMicrotask(() => stopWaiting())
      const spot = nearestSpot(place, known, weatherWithin)
      if (spot) heard.spot(spot)
    },
    { immediate: true },
  )

  useRepeat(
    async function openSeachReader() {
      if (!chosenVoice().switch || !here.value || state.ended) return
      const { distanceNum, matchDist } = state
      const at = spotIndexToTell(here.value, spots, {
        covered: Number(distanceNum),
        matchDist,
        minutes: (Date.now() - startedAt()) / 60_000,
      })
      const content = spots[at]?.content
      if (!content || !(await heard.voice(content))) return
      spots = spots.slice(at + 1)
      race.write('spot', spots)
    },
    { every: 5 },
  )

  const player = () => ({ player_id: race.data.player_id, user_id: session.vuex_user.id })
  function figures(): ReportedFigures {
    const { distanceNum: distance, speed, consume, altitude, up: rise, down: falling, heartRate } = state
    const figures = { distance, speed, consume, altitude, rise, falling }
    return isPage ? { ...figures, lng: here.value?.lng ?? '', lat: here.value?.lat ?? '', heartRate } : figures
  }
  useRaceReporting({
    every,
    runner: player,
    figures: () => (state.ended ? undefined : figures()),
    connected: () => (isConnected.value = true),
    timed(time) {
      if (state.ended) return
      clock.value = readRaceTime(time, Date.now(), isPage ? clock.value : undefined)
      race.write('raceClock', clock.value)
    },
    finished() {
      if (state.ended) return
      race.takeFinish()
      showKept()
      caclConsume()
      caclcSpeed()
    },
  })

  const timeText = computed(() => {
    if (clock.value) return Object.values(timeNow(clock.value, state.ended ? time() : now.value)).join(':')
    return isConnected.value ? '--:--:--' : '00:00:00'
  })

  return {
    state,
    runner,
    /** `asked`: the page asks whether the runner has finished. `offered`: the page only has the button 我已完赛. */
    finish: computed(() => (state.ended ? undefined : distance.finish.value)),
    answer: distance.answer,
    tiles: computed(() => [
      { title: '平均配速', value: clock.value && Number(state.distanceNum) > 0 ? state.speed : '--' },
      { title: '用时', value: timeText.value },
      { title: '消耗(千卡)', value: state.consume },
      { title: '海拔(米)', value: state.altitude || UNKNOWN },
      { title: '累计上升(米)', value: state.up },
      { title: '累计下降(米)', value: state.down },
    ]),
  }
}
