import type { AiTaskLaunch } from '@/core/training/exercise'
import type { Values } from '@/platform/pages'

export interface ExerciseDetail {
  video2: string
  title: string
  purpose: string
  /** The exercise's rules, as HTML. */
  rule: string
  /** Name of the exercise's page. */
  jump: string
  project_id: number
}

/**
 * By the purpose of a training (the launch's `type`): the values with which the exercise's page is opened. `says` has
 * fixed values, `passes` names the fields of the launch that are passed on.
 */
const PURPOSES = new Map<string | undefined, { says: Values; passes: (keyof AiTaskLaunch)[] }>([
  // An exercise of a gym room.
  ['1', { says: { type: 1 }, passes: ['gym_id', 'training_type'] }],
  // An exercise of a sports meeting.
  [
    '5',
    {
      says: { type: 5, ifrecord: false },
      passes: ['title', 'active_id', 'status', 'unit', 'ai_video_save'],
    },
  ],
  // An exercise of a training plan.
  ['6', { says: { type: 0, style: 6 }, passes: ['my_id', 'ai_id'] }],
  // An exercise for a puzzle piece.
  ['9', { says: { type: 0, style: 9 }, passes: ['debris_id'] }],
  // An exercise of a challenge between schools.
  ['10', { says: { type: 10, style: 10 }, passes: ['active_id', 'status', 'unit'] }],
])

/** Returns the page to open for an exercise, with its values; undefined if the exercise's page isn't known yet. */
export function exercisePage(launch: AiTaskLaunch | undefined, detail: Partial<ExerciseDetail> = {}) {
  const purpose = PURPOSES.get(launch?.type)
  if (!launch || !purpose) {
    const { title, jump: url, project_id } = detail
    return url && { target: '/pages/sport/model', values: { title, url, project_id } }
  }
  const name = launch.path || detail.jump
  const { model, project_id } = launch
  const passed = purpose.passes.map(key => [key, launch[key]])
  return (
    name && {
      target: `/pages/PoseAICode/${name}-0`,
      values: { model, project_id, ...purpose.says, ...Object.fromEntries(passed) } satisfies Values,
    }
  )
}
