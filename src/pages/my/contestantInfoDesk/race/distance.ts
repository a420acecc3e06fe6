import { shallowRef } from 'vue'
import { toast } from '@/platform/dialogs'
import { onShow } from '@/platform/pages'
import { useRepeat } from '@/ui/actions/repeat'
import { agrees } from './help'
import { measure, type Measure } from './measure'
import {
  advance,
  atStart,
  coveredBy,
  hasFinished,
  isAstray,
  mayHaveFinished,
  resume,
  settle,
  type Progress,
  type Sighting,
} from './progress'
import { useRace } from './race'
import { loadRoute } from './route'

/** In ms: who has not finished yet is asked again then. */
const AGAIN = 600_000
/** So long (ms) a phone that was just taken out may look for its runner. */
const SEARCH = 15_000

interface Runner {
  isNeeded(): boolean
  /** The race time, as it is written; nothing until it is known. */
  timeAt(at: number): string | undefined
  changed(): void
}

/**
 * Measures the race of the calling page along its course, which may come late: what was seen until then is measured with
 * it. Whoever may have finished unseen says so themselves.
 */
export function useDistance(startedAt: () => number, { isNeeded, timeAt, changed }: Runner) {
  const race = useRace()
  let course: Measure | undefined
  /** Whether the runner is asked if they have finished. After a no, or where the phone never finds them, they may say so. */
  const finish = shallowRef<'asked' | 'offered'>()
  let shownAt = 0
  onShow(() => (shownAt = Date.now()))
  /** Where runners were before the phone was put away doesn't say whether they have finished, nor when. */
  const isFound = () => (race.read('progress')?.at ?? 0) >= shownAt
  /** Whom the phone never finds, as with positions turned off, may have run all the same. */
  const known = () => race.read('progress') ?? atStart(startedAt())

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
    race.write('progress', progress)
    const kilometres = (coveredBy(progress, course) / course.length) * Number(race.data.distance)
    if (progress.seen || hasFinished(progress, course)) race.write('distanceNum', kilometres.toFixed(2))
  }

  function follow(sightings: Sighting[], course: Measure) {
    let progress = resume(race.read('progress'), startedAt(), sightings[0]!.at)
    for (const sighting of sightings) {
      progress = advance(progress, sighting, course)
      if (isAstray(progress, sighting, course)) toast('您已偏航')
    }
    keep(progress, course)
  }

  /** Also who stands still and is seen nowhere else may have finished meanwhile. */
  function lookForFinish() {
    const [progress, notYetAt = 0] = [race.read('progress'), race.read('notYetAt')]
    const isDue = (isFound() || Date.now() - shownAt >= SEARCH) && Date.now() - notYetAt >= AGAIN
    const isPossible = course && mayHaveFinished(known(), course, Date.now())
    const isOffered = notYetAt || (isPossible && !progress)
    finish.value = isPossible && isDue && progress ? 'asked' : isOffered ? 'offered' : undefined
  }

  return {
    finish,
    /** Takes where the runner is seen, if that is new. */
    getRecent(sighting?: Sighting) {
      const sightings = [...(race.read('sightings') ?? []), ...(sighting ? [sighting] : [])]
      if (sightings.length) {
        race.write('sightings', course ? undefined : sightings)
        if (course) follow(sightings, course)
      }
      lookForFinish()
    },
    async answer(isFinish: boolean) {
      const finishedAt = (isFound() && race.read('progress')?.arrivedAt) || Date.now()
      const time = timeAt(finishedAt)
      const lines = [race.data.match_title, '确定已经跑完全程？', `${time ? `用时${time}，` : ''}提交后不能更改`]
      if (isFinish && !(await agrees('完赛确认', lines))) return
      if (!course || !isNeeded()) return
      if (!isFinish) race.write('notYetAt', Date.now())
      keep(settle({ ...known(), arrivedAt: finishedAt }, isFinish, course), course)
      changed()
    },
  }
}
