import { computed, reactive, shallowRef } from 'vue'
import { addon } from '@/core/api/addon'
import { UNKNOWN } from '@/core/values/decimal'
import { drivingRoute } from '@/core/places/driving-route'
import { inBackground, Refusal } from '@/core/api/failures'
import { lookUp } from '@/core/api/look-up'
import { parseRecord } from '@/core/api/records'
import { session } from '@/core/session/session'
import { MARATHON_MEASURED_KEY } from '@/core/storage-keys'
import { ask } from '@/platform/dialogs'
import { useDraft, usePage } from '@/platform/pages'
import { steadyNow } from '@/platform/steady-clock'
import { readStorage, removeStorage, writeStorage } from '@/platform/storage'
import { useScreenOn } from '@/platform/system'
import { useContent } from '@/ui/page/content'
import { oneAtATime } from '@/ui/actions/guards'
import { clockText, paceText, passedSeconds, useRunClock, type RunClock } from '@/ui/runs/run-clock'
import type { Point } from '@/ui/maps/geometry'
import { readLine } from '../onlineMarathon/run/check-points'
import { createMeter } from '../onlineMarathon/run/meter'
import { useGps } from './gps'

/** The part of a race that the phone has measured. It is stored, and continues when the user comes back to the page. */
interface MeasuredPart {
  race: string
  metres: number
  seconds: number
}
const MINUTE_S = 60

const paceOf = (metres: number, seconds: number) => (metres < 10 ? UNKNOWN : paceText(metres / 1000, seconds))

const BLANK_ENTRY = { entry_number: '', distance: 0 as number | string, hour: 0, minute: 0, second: 0 }
const BLANK_SITES = { ps_center_site: {}, ps_start_site: {}, ps_end_site: {}, ps_pass_site: undefined as unknown }

/**
 * Measures how far the runner has come, and their current pace. `whose` returns the ids of the race and the runner, as
 * the latter may only be known later.
 */
function useMeasuredPart(whose: () => string) {
  const kept = readStorage<MeasuredPart>(MARATHON_MEASURED_KEY)
  const before = kept?.race === whose() ? kept : { race: '', metres: 0, seconds: 0 }
  const measured = reactive({ ...before })
  const meter = createMeter()
  const opened = steadyNow()
  /** Distances measured during the latest minute, for the current pace. */
  const marks = shallowRef<{ metres: number; at: number }[]>([])
  const gps = useGps(({ coords: { latitude, longitude } }) => {
    const at = (steadyNow() - opened) / 1000
    meter.add({ latitude, longitude, time: Math.floor(Date.now() / 1000), at })
    const { metres } = meter
    if (metres !== marks.value.at(-1)?.metres)
      marks.value = [...marks.value.filter(mark => at - mark.at <= MINUTE_S), { metres, at }]
    Object.assign(measured, { race: whose(), metres: before.metres + metres, seconds: before.seconds + at })
    writeStorage(MARATHON_MEASURED_KEY, measured)
  })

  return {
    measured,
    pace: computed(() => {
      const [first, last] = [marks.value[0], marks.value.at(-1)]
      return first && last ? paceOf(last.metres - first.metres, last.at - first.at) : UNKNOWN
    }),
    level: gps.level,
    start: gps.start,
    end() {
      gps.stop()
      removeStorage(MARATHON_MEASURED_KEY)
    },
  }
}

/** A marathon that is under way, with its clock, and how far its runner has come. */
export function useMarathon() {
  const { query } = usePage()
  const { id = '' } = query
  const state = useDraft({ hasQuit: false, time: 0 })

  const clock: RunClock = { passed: state.time * 1000 }
  const ticking = useRunClock(clock, () => (state.time = passedSeconds(clock)))
  const measuring = useMeasuredPart(() => `${id} ${session.vuex_user.id}`)
  const { measured } = measuring

  const line = shallowRef<Point[]>([])
  const entry = useContent(async () => {
    const { hour, minute, second, ...entry } = parseRecord(await addon.getNumber({ id }), {
      ...BLANK_ENTRY,
      ...BLANK_SITES,
    })
    const [centre, start, finish] = [entry.ps_center_site, entry.ps_start_site, entry.ps_end_site].map(
      site => readLine([site])[0] as Point | undefined,
    )
    if (start && finish && !line.value.length)
      void inBackground(async () => (line.value = await drivingRoute([start, ...readLine(entry.ps_pass_site), finish])))
    if (!state.hasQuit) {
      ticking.stop()
      clock.passed = (Number(hour) * 3600 + Number(minute) * 60 + Number(second)) * 1000
      ticking.start()
      measuring.start()
    }
    return { number: entry.entry_number, kilometres: Number(entry.distance), centre, finish }
  })

  useScreenOn()

  const quit = oneAtATime(async () => {
    // Warn only if the phone has measured the race from the start. Otherwise, the runner may have come farther.
    const isShort = measured.metres < 1000 && state.time - measured.seconds < MINUTE_S
    const content = isShort ? '距离未达一公里，将不记录成绩，确认退出？' : '确认退出？'
    if (!(await ask({ content, danger: true }))) return
    try {
      await addon.endMarathon({ project_id: id, id: entry.data?.number, status: '1' })
    } catch (error) {
      // Ignore the refusal if the servers no longer have this runner: an earlier request to quit has arrived, and only
      // its reply got lost.
      const hasQuitBefore = error instanceof Refusal && (await lookUp(() => addon.getNumber({ id })))?.isRefused
      if (!hasQuitBefore) throw error
    }
    state.hasQuit = true
    ticking.stop()
    measuring.end()
  })

  return reactive({
    state,
    entry,
    line,
    level: measuring.level,
    kilometres: computed(() => (measured.metres / 1000).toFixed(2)),
    /** Share of the distance that is done, in percent. */
    progress: computed(() => Math.min(measured.metres / 10 / (entry.data?.kilometres || Infinity), 100)),
    figures: computed(() => [
      { name: '当前配速', value: measuring.pace.value },
      { name: '用时', value: clockText(state.time) },
      { name: '平均配速', value: paceOf(measured.metres, measured.seconds) },
    ]),
    quit,
  })
}
