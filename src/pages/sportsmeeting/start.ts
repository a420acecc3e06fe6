import { v1 } from '@/core/api/v1'
import {
  canRecordVideo,
  exerciseIdOf,
  useExerciseStart,
  type AiTaskLaunch,
  type ExerciseGoal,
} from '@/core/training/exercise'
import { inBackground } from '@/core/api/failures'
import { whenSignedIn } from '@/core/session/when-signed-in'
import { ask, toast } from '@/platform/dialogs'
import { oneAtATime } from '@/ui/actions/guards'
import { useServerNow } from '@/ui/page/server-clock'
import { stateAt, type Period } from './period'

const UNFILMED_QUESTION = {
  title: '这次成绩不计入排名',
  content: '本活动只计入有视频的成绩，而这个项目还不能录制视频。',
  confirmText: '仍要练习',
}

/** Returns a function that starts an exercise of an activity, if the activity is running. */
export function useActivityStart() {
  const start = useExerciseStart()
  const now = useServerNow()

  const begin = oneAtATime(async (period: Period, goal: ExerciseGoal, launch: AiTaskLaunch & { path: string }) => {
    const state = stateAt(now.value, period)
    if (state !== 'running') return toast(state === 'coming' ? '活动未开始' : '活动已结束')
    if (Number(launch.ai_video_save) && !canRecordVideo(launch.path) && !(await ask(UNFILMED_QUESTION))) return
    const ai_id = await exerciseIdOf(launch.path)
    if (start(ai_id, goal, launch)) void inBackground(() => v1.joinUserLog({ id: launch.active_id, ai_id }))
  })
  return (...activity: Parameters<typeof begin>) => whenSignedIn(() => begin(...activity))
}
