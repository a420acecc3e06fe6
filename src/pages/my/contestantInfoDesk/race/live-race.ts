import { computed, reactive, shallowRef, watch } from 'vue'
import { session } from '@/core/session'
import { toast } from '@/platform/dialogs'
import { onShow, useWindow } from '@/platform/pages'
import { useRepeat } from '@/ui/actions/repeat'
import { useNow } from '@/ui/page/clock'
import { coveredOf, nearestSpot, passedPoints, spotToTell, type Place, type RaceSpot } from './course'
import { energyOf, hearTime, minutesOf, paceText, timeNow } from './figures'
import { useRunner } from './here'
import { useRace } from './race'
import { useReports } from './reports'
import { reader } from './voice'

/** What the large figures and those over the map do apart. */
const SCREENS = {
  page: { every: 10, unknown: '--', weatherWithin: Infinity },
  panel: { every: 1, unknown: '-', weatherWithin: 0.05 },
}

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
    isOver: false,
  })
  const runner = useRunner()
  const { here } = runner
  const now = useNow()
  const isConnected = shallowRef(false)
  const clock = shallowRef(race.read('raceClock'))
  const minutes = () => clock.value && minutesOf(clock.value, Date.now())
  const followedFrom = race.read('followedFrom') ?? Date.now()
  race.write('followedFrom', followedFrom)

  let course: Place[] = []
  let left: Place[] = []
  let spots: RaceSpot[] = []
  let measured = here.value

  onShow(() => {
    course = race.read('allPoint') ?? []
    left = race.read('routeLine') ?? []
    spots = race.read('spot') ?? []
    clock.value = race.read('raceClock')
    const distance = race.read('distanceNum')
    Object.assign(state, {
      distanceNum: Number(distance) > 0 ? distance : state.distanceNum,
      speed: race.read('speed') ?? state.speed,
      consume: race.read('consume') ?? state.consume,
      matchDist: Number(race.data.distance),
      isOver: false,
      ...race.read('lift'),
    })
  })

  /** Until the race time has been heard, that of the phone says how far somebody can be. */
  const way = () => ({
    course,
    left,
    matchDist: state.matchDist,
    minutes: minutes() ?? (Date.now() - followedFrom) / 60_000,
  })

  function getRecent(place: Place) {
    const passed = passedPoints(place, way(), isPage ? course.length : left.length)
    if (passed === 'astray') toast('您已偏航')
    if (!passed || passed === 'astray') return
    left = left.slice(passed)
    state.distanceNum = coveredOf(way())
    race.write('routeLine', left)
    race.write('distanceNum', state.distanceNum)
  }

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
      if (state.isOver) return
      if (here.value && here.value !== measured) getRecent((measured = here.value))
      caclConsume()
      caclcSpeed()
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

  const stopWaiting = watch(
    here,
    place => {
      if (!place) return
      queueMicrotask(() => stopWaiting())
      const spot = nearestSpot(place, race.read('spot') ?? [], weatherWithin)
      if (spot) heard.spot(spot)
    },
    { immediate: true },
  )

  useRepeat(
    async function openSeachReader() {
      if (!reader().switch || !here.value || state.isOver) return
      const at = spotToTell(here.value, spots, Number(state.distanceNum), way())
      const content = spots[at]?.content
      if (!content || !(await heard.voice(content))) return
      spots = spots.slice(at + 1)
      race.write('spot', spots)
    },
    { every: 5 },
  )

  useReports({
    every,
    runner: () => ({ player_id: race.data.player_id, user_id: session.vuex_user.id }),
    figures() {
      const { distanceNum: distance, speed, consume, altitude, up: rise, down: falling, heartRate } = state
      const figures = { distance, speed, consume, altitude, rise, falling }
      return isPage ? { ...figures, lng: here.value?.lng ?? '', lat: here.value?.lat ?? '', heartRate } : figures
    },
    connected: () => (isConnected.value = true),
    timed(time) {
      clock.value = hearTime(time, Date.now(), isPage ? clock.value : undefined)
      race.write('raceClock', clock.value)
    },
    sent: () => (state.isOver = state.distanceNum === state.matchDist.toFixed(2)),
  })

  const time = shallowRef('00:00:00')
  watch([now, clock], () => {
    if (state.isOver) return
    if (clock.value) time.value = Object.values(timeNow(clock.value, Date.now())).join(':')
    else if (isConnected.value) time.value = '--:--:--'
  })

  return {
    state,
    runner,
    tiles: computed(() => [
      { title: '平均配速', value: state.speed },
      { title: '用时', value: time.value },
      { title: '消耗(千卡)', value: state.consume },
      { title: '海拔(米)', value: state.altitude },
      { title: '累计上升(米)', value: state.up },
      { title: '累计下降(米)', value: state.down },
    ]),
  }
}
