import { busy } from '@/platform/dialogs'
import { topPage, usePage } from '@/platform/pages'
import { writeStorage } from '@/platform/storage'
import { v1 } from '../api/v1'
import { minutesText } from '../values/dates'
import { Refusal } from '../api/failures'
import { parseList } from '../api/records'
import { GOAL_COUNT_KEY, GOAL_TIME_KEY } from '../storage-keys'

/** Purpose and goal of a training in front of the camera. They are passed to the page that launches the training. */
export interface AiTaskLaunch {
  /**
   * Purpose of the training: 1 gym room, 5 sports meeting, 6 plan, 9 puzzle piece, 10 activity; all else is free
   * training.
   */
  type?: string
  /** Name of the exercise's page. */
  path?: string
  project_id?: number | string
  /** Kind of goal: 0 a duration, 1 none, 2 a number of repetitions. */
  model?: 0 | 1 | 2
  title?: string
  active_id?: number | string
  status?: string
  unit?: string
  gym_id?: number | string
  training_type?: 1 | 2
  my_id?: number | string
  ai_id?: number | string
  debris_id?: number | string
  /** "1" if the training is to be filmed. */
  ai_video_save?: number | string
}

/** Whether the app can film this exercise. The video then shows the number of repetitions, too. */
export const canRecordVideo = (exercise?: string) => exercise === 'jump6'

/** Looks up the id of an exercise by the name of its page. The launch page needs this id. */
export async function exerciseIdOf(path: string) {
  const done = busy('加载中')
  const [all] = parseList(await v1.getAi<{ data: { id: number; jump: string }[] }[]>().finally(done))
  const found = parseList(all?.data ?? []).find(({ jump }) => jump === path)
  if (!found) throw new Refusal('这个项目暂时不能用手机训练')
  return found.id
}

/** How long, or how many times, the exercise is to be done. */
export type ExerciseGoal = { seconds: number } | { count: number }

/**
 * Returns a function that starts an exercise in front of the camera, unless the user has left the calling page
 * meanwhile.
 */
export function useExerciseStart() {
  const page = usePage()
  /** `id` is that of the exercise in the list of all exercises. */
  return (id: number | string, goal: ExerciseGoal, launch: Omit<AiTaskLaunch, 'model'>) => {
    if (topPage() !== page) return undefined
    const isTimed = 'seconds' in goal
    if (isTimed) writeStorage(GOAL_TIME_KEY, minutesText(goal.seconds))
    else writeStorage(GOAL_COUNT_KEY, goal.count)
    return page.open('/pages/sport/AIVideo', { id, data: { ...launch, model: isTimed ? 0 : 2 } })
  }
}
