import { toast } from '@/platform/dialogs'
import { useRepeat } from '@/ui/actions/repeat'
import { advance, atStart, lengthOf, measure, type Measure, type Sighting } from './progress'
import { useRace } from './race'
import { loadRoute } from './route'

/**
 * Measures the race of the calling page along its course, which may come late: what was seen until then is measured with
 * it. Answers a function that takes where the runner is seen, and says how many kilometres they have covered.
 */
export function useDistance(
  minutesOnTheWay: () => number,
  { isNeeded, found }: { isNeeded(): boolean; found(): void },
) {
  const race = useRace()
  let course: Measure | undefined

  useRepeat(
    async function findCourse() {
      if (course || !isNeeded()) return
      const { all_spot } = race.read('route') ?? (await loadRoute(race))
      if (all_spot.length < 2) return
      course = measure(all_spot)
      found()
    },
    { pause: 10 },
  )

  return function getRecent(sighting?: Sighting) {
    const sightings = [...(race.read('sightings') ?? []), ...(sighting ? [sighting] : [])]
    if (!sightings.length) return undefined
    race.write('sightings', course ? undefined : sightings)
    if (!course) return undefined

    let progress = race.read('progress') ?? atStart(Date.now() - minutesOnTheWay() * 60_000)
    for (const sighting of sightings) {
      const next = advance(progress, sighting, course)
      if (next === 'astray') toast('您已偏航')
      else progress = next
    }
    if (!progress.seen) return undefined
    race.write('progress', progress)
    const distance = ((progress.covered / lengthOf(course)) * Number(race.data.distance)).toFixed(2)
    race.write('distanceNum', distance)
    return distance
  }
}
