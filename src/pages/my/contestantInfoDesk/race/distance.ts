import { shallowRef } from 'vue'
import { toast } from '@/platform/dialogs'
import { useRepeat } from '@/ui/actions/repeat'
import { agrees } from './help'
import { measure, type Measure } from './measure'
import { advance, atStart, choicesOf, coveredBy, isAstray, settle, type Progress, type Sighting } from './progress'
import { useRace } from './race'
import { loadRoute } from './route'

/** Where a runner may be, in metres, and what they call it. */
export interface Choice {
  metre: number
  name: string
  /** There the race is over. */
  ends: boolean
}
/** Nobody says 0.1. */
const AT_START = 100

/**
 * Measures the race of the calling page along its course, which may come late: what was seen until then is measured with
 * it. What neither time nor place can tell is for the runner to say.
 */
export function useDistance(startedAt: () => number, { isNeeded, changed }: { isNeeded(): boolean; changed(): void }) {
  const race = useRace()
  let course: Measure | undefined
  const choices = shallowRef<Choice[]>([])

  useRepeat(
    async function findCourse() {
      if (course || !isNeeded()) return
      const { all_spot } = race.read('route') ?? (await loadRoute(race))
      course = measure(all_spot)
      if (course) changed()
    },
    { pause: 10 },
  )

  function keep(progress: Progress, course: Measure) {
    const { length } = course
    const kilometre = (metre: number) => (metre / length) * Number(race.data.distance)
    const nameOf = (metre: number) =>
      metre === length ? '终点' : metre < AT_START ? '起点' : `${kilometre(metre).toFixed(1)}公里`
    race.write('progress', progress)
    const offered = choices.value.map(({ metre }) => metre)
    choices.value = choicesOf(progress, course, offered).map(metre => ({
      metre,
      name: nameOf(metre),
      ends: metre === length,
    }))
    if (progress.seen) race.write('distanceNum', kilometre(coveredBy(progress, course)).toFixed(2))
  }

  return {
    choices,
    /** Takes where the runner is seen. */
    getRecent(sighting?: Sighting) {
      const sightings = [...(race.read('sightings') ?? []), ...(sighting ? [sighting] : [])]
      const [first] = sightings
      if (!first) return
      race.write('sightings', course ? undefined : sightings)
      if (!course) return

      const known = race.read('progress')
      // Some races begin early, and the race time may be heard late.
      let progress = known?.seen ? known : atStart(Math.min(startedAt(), known?.at ?? first.at))
      for (const sighting of sightings) {
        progress = advance(progress, sighting, course)
        if (isAstray(progress, sighting, course)) toast('您已偏航')
      }
      keep(progress, course)
    },
    async answer({ metre, ends }: Choice) {
      if (ends && !(await agrees('完赛确认', [race.data.match_title, '确定已经跑完全程？']))) return
      const progress = race.read('progress')
      if (!progress || !course) return
      keep(settle(progress, metre), course)
      changed()
    },
  }
}
