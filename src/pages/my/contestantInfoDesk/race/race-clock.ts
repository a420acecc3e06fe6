import { computed, shallowRef, watch } from 'vue'
import { timeToTimestamp } from '@/core/values/dates'
import { onShow } from '@/platform/pages'
import { useNow } from '@/ui/page/clock'
import { minutesOf, raceTimeAt, timeNow } from './figures'
import { endReasonOf, useRace, type RaceTime } from './race'

const textOf = (time: RaceTime, now: number) => Object.values(timeNow(time, now)).join(':')

/**
 * The runner's race time. The servers send it, and it runs on by itself in between. It stands still once the race has
 * ended for the runner.
 */
export function useRaceClock() {
  const race = useRace()
  const now = useNow()
  /** The race time as last received; undefined until the servers have sent it. */
  const time = shallowRef(race.read('raceClock'))
  /** Text that says why the race has ended for the runner: finished, quit, or over for everybody. Empty before. */
  const ended = shallowRef<ReturnType<typeof endReasonOf>>('')

  // Another page of the race may have received a newer time.
  onShow(() => {
    time.value = race.read('raceClock')
    findEnd()
  })
  watch(() => race.data.game_status, findEnd)

  function findEnd() {
    ended.value = endReasonOf(race)
    // The last race time from the servers counts as the end, not the present time: the page may be reopened a day later.
    if (ended.value && !race.read('endedAt')) race.write('endedAt', time.value?.at ?? Date.now())
  }

  function set(newTime: RaceTime | undefined) {
    time.value = newTime
    race.write('raceClock', newTime)
  }

  /**
   * Stops the race time at the moment when the runner arrived, even if they confirm the finish later. Otherwise the
   * servers would get a wrong finishing time, as they calculate it from the pace.
   */
  function stop(at = Date.now()) {
    race.write('endedAt', at)
    set(time.value && raceTimeAt(time.value, at))
    findEnd()
  }

  /** The moment at which the race time is read: now or, once the race has ended for the runner, its end. */
  const moment = () => race.read('endedAt') ?? Date.now()
  const minutes = () => time.value && minutesOf(time.value, moment())

  /**
   * When the runner started (ms): by the race time or, until the servers have sent that, by the race's official start.
   */
  function startedAt() {
    const passed = minutes()
    return passed === undefined
      ? timeToTimestamp(race.data.game_start_time) || Date.now()
      : Date.now() - passed * 60_000
  }

  const text = computed(() => time.value && textOf(time.value, ended.value ? moment() : now.value))
  /** The race time as text, as it stood at an earlier moment. */
  const textAt = (at: number) => time.value && textOf(raceTimeAt(time.value, at), at)

  return { time, ended, findEnd, set, stop, minutes, startedAt, text, textAt }
}
