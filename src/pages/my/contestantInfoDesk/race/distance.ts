import { shallowRef } from 'vue'
import { toast } from '@/platform/dialogs'
import { onShow } from '@/platform/pages'
import { useRepeat } from '@/ui/actions/repeat'
import { confirmInRace } from './help'
import { measureCourse, type MeasuredCourse } from './measure'
import {
  updateProgress,
  progressAtStart,
  coveredBy,
  hasFinished,
  hasLikelyFinished,
  isAstray,
  mayHaveFinished,
  resumeProgress,
  applyFinishAnswer,
  type Progress,
  type Sighting,
} from './progress'
import { useRace } from './race'
import { loadRoute } from './route'

const ASK_AGAIN_MS = 600_000
/** After the page shows, the phone may take this long to find its position. */
const SEARCH_MS = 15_000

interface DistanceOptions {
  isNeeded(): boolean
  /** The race time as text; undefined until it is known. */
  timeAt(at: number): string | undefined
  changed(): void
}

/**
 * Measures how far the runner has come along the course. Until the course is loaded, the runner's positions are stored.
 * If the runner may have finished without the phone noticing, the calling page asks them.
 */
export function useDistance(startedAt: () => number, { isNeeded, timeAt, changed }: DistanceOptions) {
  const race = useRace()
  let course: MeasuredCourse | undefined
  /** `asked`: the page asks whether the runner has finished. `offered`: the page only has the button 我已完赛. */
  const finish = shallowRef<'asked' | 'offered'>()
  let shownAt = 0
  onShow(() => (shownAt = Date.now()))
  /** Whether a position was found since the page showed. An older one doesn't tell if the runner has finished. */
  const isFound = () => (race.read('progress')?.at ?? 0) >= shownAt
  /** Without any position, as when positions are turned off, the runner counts as last seen at the start. */
  const known = () => race.read('progress') ?? progressAtStart(startedAt())

  useRepeat(
    async function findCourse() {
      if (course || !isNeeded()) return
      const { all_spot } = race.read('route') ?? (await loadRoute(race))
      course = measureCourse(all_spot)
      if (course) changed()
    },
    { pause: 10 },
  )

  function keep(progress: Progress, course: MeasuredCourse) {
    race.write('progress', progress)
    const kilometres = (coveredBy(progress, course) / course.length) * Number(race.data.distance)
    if (progress.seen || hasFinished(progress, course)) race.write('distanceNum', kilometres.toFixed(2))
  }

  function follow(sightings: Sighting[], course: MeasuredCourse) {
    let progress = resumeProgress(race.read('progress'), startedAt(), sightings[0]!.at, course)
    for (const sighting of sightings) {
      progress = updateProgress(progress, sighting, course, startedAt())
      if (isAstray(progress, sighting, course)) toast('您已偏航')
    }
    keep(progress, course)
  }

  /** Also called without a new position, as a runner who stands still may have finished. */
  function lookForFinish() {
    const [progress, notYetAt = 0] = [race.read('progress'), race.read('notYetAt')]
    const isDue = (isFound() || Date.now() - shownAt >= SEARCH_MS) && Date.now() - notYetAt >= ASK_AGAIN_MS
    const isPossible = course && mayHaveFinished(known(), course, Date.now())
    const isOffered = notYetAt || (isPossible && !progress)
    finish.value = isPossible && isDue && progress ? 'asked' : isOffered ? 'offered' : undefined
  }

  return {
    finish,
    /** Updates the distance with the runner's position, if there is a new one. */
    getRecent(sighting?: Sighting) {
      const sightings = [...(race.read('sightings') ?? []), ...(sighting ? [sighting] : [])]
      if (sightings.length) {
        race.write('sightings', course ? undefined : sightings)
        if (course) follow(sightings, course)
      }
      lookForFinish()
    },
    async answer(isFinish: boolean) {
      // A time of arrival from before the page showed only counts if the runner had most likely finished by then.
      const isArrivalKnown = isFound() || (course && hasLikelyFinished(known(), course))
      const { arrivedAt = 0 } = known()
      // Runners of a later start group may have waited near the finish, and seem to have arrived before their start.
      const finishedAt = isArrivalKnown && arrivedAt > startedAt() ? arrivedAt : Date.now()
      const time = timeAt(finishedAt)
      const lines = [race.data.match_title, '确定已经跑完全程？', `${time ? `用时${time}，` : ''}提交后不能更改`]
      if (isFinish && !(await confirmInRace('完赛确认', lines))) return
      if (!course || !isNeeded()) return
      if (!isFinish) race.write('notYetAt', Date.now())
      keep(applyFinishAnswer({ ...known(), arrivedAt: finishedAt }, isFinish, course), course)
      changed()
    },
  }
}
