import { computed, reactive, shallowRef, watch } from 'vue'
import { UNKNOWN } from '@/core/decimal'
import { reportFinish } from '@/core/race-finishes'
import { timeToTimestamp } from '@/core/dates'
import { session } from '@/core/session'
import { onHide, onShow, useWindow } from '@/platform/pages'
import { useScreenOn } from '@/platform/system'
import { useRepeat } from '@/ui/actions/repeat'
import { useNow } from '@/ui/page/clock'
import { nearestSpot, spotToTell, type RaceSpot } from './course'
import { useDistance } from './distance'
import { energyOf, readRaceTime, minutesOf, paceText, raceTimeAt, timeNow } from './figures'
import { useRunner } from './here'
import { endOf, useRace } from './race'
import { useReports, type Figures } from './reports'
import { reader } from './voice'

/** What the large figures and those over the map do apart. */
const SCREENS = {
  page: { every: 10, unknown: '--', weatherWithin: Infinity },
  panel: { every: 1, unknown: '-', weatherWithin: 0.05 },
}

/** So old (ms) a place may be that counts as the runner's now, and so exact (m) that it needs no second look. */
const PRESENT = 5000
const EXACT = 30

interface Heard {
  /** Once: the spot whose weather is the runner's. */
  spot(spot: RaceSpot): void
  /** Says something aloud; answers whether it will be heard. */
  voice(content: string): boolean | Promise<boolean>
}

/** A race while its runner looks on: measures it, tells the servers, and speaks at its spots. */
export function useLiveRace(kind: keyof typeof SCREENS, heard: Heard) {
  const { every, unknown, weatherWithin } = SCREENS[kind]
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
    /** Why there is nothing more to measure: finished, left, or over for everybody. */
    ended: '' as ReturnType<typeof endOf>,
  })
  const runner = useRunner()
  const { here } = runner
  const now = useNow()
  const isConnected = shallowRef(false)
  const clock = shallowRef(race.read('raceClock'))
  /** The race time of who has ended it stands still. */
  const time = () => race.read('endedAt') ?? Date.now()
  const minutes = () => clock.value && minutesOf(clock.value, time())
  /** Until the race time has been heard, the race's own start says how far somebody can be. */
  const startedAt = () => {
    const passed = minutes()
    return passed === undefined
      ? timeToTimestamp(race.data.game_start_time) || Date.now()
      : Date.now() - passed * 60_000
  }

  let spots: RaceSpot[] = []
  let measured = here.value
  /** Where the runner was when the phone was put away, until it has found them again. */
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
    state.ended = endOf(race)
    // Who looks a day later has not run all night.
    if (state.ended && !race.read('endedAt')) race.write('endedAt', clock.value?.at ?? Date.now())
  }

  /** Servers take the time from the pace: it stops when the runner has finished, not when they say so. */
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
  // What seemed too far without the race time may be right.
  watch(
    () => !!here.value && !!clock.value,
    () => {
      measured = undefined
      if (window.visible) void measuring.now()
    },
  )
  // Who takes out their phone looks at it for a moment only. What comes first may be old or rough, and can wait.
  watch(here, () => {
    const { heardAt = 0 } = runner.sighting(EXACT) ?? {}
    if (placeWhenHidden && clock.value && Date.now() - heardAt < PRESENT) void measuring.now()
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
      if (!reader().switch || !here.value || state.ended) return
      const { distanceNum, matchDist } = state
      const at = spotToTell(here.value, spots, {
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
  function figures(): Figures {
    const { distanceNum: distance, speed, consume, altitude, up: rise, down: falling, heartRate } = state
    const figures = { distance, speed, consume, altitude, rise, falling }
    return isPage ? { ...figures, lng: here.value?.lng ?? '', lat: here.value?.lat ?? '', heartRate } : figures
  }
  useReports({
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
    /** Whether runners are asked if they have finished, or may say so, while only they can tell. */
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
