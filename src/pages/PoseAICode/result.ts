import { minutesText } from '@/core/values/dates'
import { readTestResults, storeTestResults } from '@/core/training/fitness-test'
import type { Page, Query } from '@/platform/pages'
import { os } from '@/platform/system'
import type { Exercise } from './exercises'
import type { SessionGoal } from './goal'
import type { SessionProgress } from './session'

/**
 * Returns what the user has done in a session. If there is a goal, `clock` or `num` counts down, so the done part is
 * computed.
 */
export function figuresOf({ clock, num }: SessionProgress, goal: SessionGoal, { dankcal }: Exercise) {
  const done = goal.kind === 'count' ? goal.count - num : num
  return {
    num: done,
    time: minutesText(goal.kind === 'time' ? goal.seconds - clock : clock),
    kcal: (dankcal * done).toFixed(2),
    accomplish: done > 0 && (goal.kind === 'free' || (goal.kind === 'time' ? clock : num) === 0),
  }
}

/** Returns the page that saves the result, and the values to open it with. Both depend on what the session was for. */
export function resultPage(figures: ReturnType<typeof figuresOf>, exercise: Exercise, query: Query, path?: string) {
  const { title: name } = exercise
  // If a web page has opened the exercise without a `project_id`, use the exercise's own.
  const { type, style, project_id = exercise.project_id, active_id, status, unit } = query
  const { num, time, kcal } = figures
  if (type === '5')
    return {
      target: '../sportsmeeting/sports-finish',
      values: { num, time, active_id, name, project_id, status, unit, kcal, path: path || 'false' },
    }
  return { target: '../sport/finish', values: { ...figures, name, project_id, ...purpose() } }

  function purpose() {
    if (type === '1') return { type: 5, gym_id: query.gym_id, training_type: query.training_type }
    if (style === '6') return { type: 6, sports_id: 1, my_id: query.my_id, ai_id: query.ai_id }
    if (style === '9') return { type: 9, debris_id: query.debris_id }
    if (style === '10') return { type: 10, sports_id: 1, active_id, unit, status }
    return { type: 1, sports_id: 1 }
  }
}

/** Adds a finished exercise to the running fitness test, and opens the test's page, where the user goes on. */
export function addToTest(page: Page, number: number, title: string, project_id?: string) {
  storeTestResults([...readTestResults(), { project_id, number, title }])
  const go = os() === 'ios' ? page.replace : page.open
  go('../AiEvaluation/AiTest', { show: true })
}

/** Gives up the fitness test, and deletes its results so far. */
export function abandonTest(page: Page) {
  if (page.replace('/pages/AiEvaluation/FitnessTest')) storeTestResults([])
}
