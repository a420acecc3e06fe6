import { computed, reactive, shallowRef, watch } from 'vue'
import { UNKNOWN } from '@/core/values/decimal'
import { reportFinish } from '@/core/raceday/race-finishes'
import { session } from '@/core/session/session'
import { onHide, onShow, useWindow } from '@/platform/pages'
import { useScreenOn } from '@/platform/system'
import { useRepeat } from '@/ui/actions/repeat'
import { useDistance } from './distance'
import { energyOf, readRaceTime, paceText } from './figures'
import { useRunnerPosition } from './runner-position'
import { useRace } from './race'
import { useRaceClock } from './race-clock'
import { useRaceReporting, type ReportedFigures } from './reports'
import { useSpots, type SpotHandlers } from './spots'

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

/**
 * Follows the runner's race while its page shows: measures the distance, reports it to the servers, and has texts read
 * aloud at spots of the course.
 */
export function useLiveRace(kind: keyof typeof SCREEN_SETTINGS, heard: SpotHandlers) {
  const { every, unknown, weatherWithin } = SCREEN_SETTINGS[kind]
  const isPage = kind === 'page'
  const window = useWindow()
  const race = useRace()
  const clock = useRaceClock()
  const state = reactive({
    distanceNum: 0 as number | string,
    speed: "0'00''",
    consume: 0 as number | string,
    altitude: 0,
    up: 0,
    down: 0,
    heartRate: '' as number | '',
    matchDist: 0,
    ended: clock.ended,
  })
  const runner = useRunnerPosition()
  const { here } = runner
  const isConnected = shallowRef(false)
  useScreenOn(() => !state.ended)

  onShow(showKept)
  function showKept() {
    const distance = race.read('distanceNum')
    Object.assign(state, {
      distanceNum: Number(distance) > 0 ? distance : state.distanceNum,
      speed: race.read('speed') ?? state.speed,
      consume: race.read('consume') ?? state.consume,
      matchDist: Number(race.data.distance),
      ...race.read('lift'),
    })
  }

  const distance = useDistance(clock.startedAt, {
    isNeeded: () => !state.ended,
    timeAt: clock.textAt,
    changed: () => void measuring.now(),
  })

  function caclConsume() {
    state.consume = clock.time.value ? energyOf(Number(state.distanceNum)) : unknown
    if (clock.time.value) race.write('consume', Number(state.consume))
  }

  function caclcSpeed() {
    const passed = clock.minutes()
    if (passed === undefined) state.speed = unknown
    else if (Number(state.distanceNum) > 0) {
      state.speed = paceText(passed, Number(state.distanceNum))
      race.write('speed', state.speed)
    }
  }

  /** The last position that updated the distance. */
  let measured = here.value
  /** The runner's position when the page was hidden; undefined once a newer one has updated the distance. */
  let placeWhenHidden: typeof here.value
  onHide(() => (placeWhenHidden = here.value))

  const measuring = useRepeat(
    function calcData() {
      if (state.ended) return
      const isNew = here.value !== measured && here.value !== placeWhenHidden
      const sighting = isNew ? runner.sighting() : undefined
      if (sighting) [measured, placeWhenHidden] = [here.value, undefined]
      distance.getRecent(sighting)
      state.distanceNum = race.read('distanceNum') ?? state.distanceNum
      const hasFinished = race.hasCovered()
      if (hasFinished) clock.stop(race.read('progress')?.arrivedAt)
      caclConsume()
      caclcSpeed()
      if (hasFinished) reportFinish({ ...player(), ...figures() })
    },
    { every: 10 },
  )
  // Measures again with the same position once the race time is known. If the race began earlier than planned, the
  // runner may have come further than seemed possible.
  watch(
    () => !!here.value && !!clock.time.value,
    () => {
      measured = undefined
      if (window.visible) void measuring.now()
    },
  )
  // When the page shows again, the first new and exact position updates the distance at once, as runners only glance at
  // their phone. Older or rougher positions wait for the next round of `measuring`.
  watch(here, () => {
    const { heardAt = 0 } = runner.sighting(INSTANT_ACCURACY_M) ?? {}
    if (placeWhenHidden && clock.time.value && Date.now() - heardAt < INSTANT_MAX_AGE_MS) void measuring.now()
  })

  useSpots(heard, {
    here,
    weatherWithin,
    isNeeded: () => !state.ended,
    way: () => ({
      covered: Number(state.distanceNum),
      matchDist: state.matchDist,
      minutes: (Date.now() - clock.startedAt()) / 60_000,
    }),
  })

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
      if (!state.ended) clock.set(readRaceTime(time, Date.now(), isPage ? clock.time.value : undefined))
    },
    finished() {
      if (state.ended) return
      race.takeFinish()
      clock.findEnd()
      showKept()
      caclConsume()
      caclcSpeed()
    },
  })

  return {
    state,
    runner,
    /** `asked`: the page asks whether the runner has finished. `offered`: the page only has the button 我已完赛. */
    finish: computed(() => (state.ended ? undefined : distance.finish.value)),
    answer: distance.answer,
    tiles: computed(() => [
      { title: '平均配速', value: clock.time.value && Number(state.distanceNum) > 0 ? state.speed : '--' },
      { title: '用时', value: clock.text.value ?? (isConnected.value ? '--:--:--' : '00:00:00') },
      { title: '消耗(千卡)', value: state.consume },
      { title: '海拔(米)', value: state.altitude || UNKNOWN },
      { title: '累计上升(米)', value: state.up },
      { title: '累计下降(米)', value: state.down },
    ]),
  }
}
