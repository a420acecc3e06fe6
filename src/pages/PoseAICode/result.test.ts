import { expect, test } from 'vitest'
import { minutesText } from '@/core/values/dates'
import { exercises } from './exercises'
import { readGoal, type SessionGoal } from './goal'
import { figuresOf, resultPage } from './result'
import { writeStorage } from '@/platform/storage'

const count: SessionGoal = { kind: 'count', count: 20 }
const minute: SessionGoal = { kind: 'time', seconds: 60 }

test.each([
  [{ clock: 75, num: 8 }, count, { num: 12, time: '01:15', accomplish: false }],
  [{ clock: 75, num: 0 }, count, { num: 20, time: '01:15', accomplish: true }],
  [{ clock: 25, num: 9 }, minute, { num: 9, time: '00:35', accomplish: false }],
  [{ clock: 0, num: 9 }, minute, { num: 9, time: '01:00', accomplish: true }],
  [{ clock: 9, num: 1 }, { kind: 'free' } as const, { num: 1, time: '00:09', accomplish: true }],
  [{ clock: 0, num: 0 }, minute, { num: 0, time: '01:00', accomplish: false }],
])('computes the result of an exercise from its final clock and count %o and its goal %o', (session, goal, figures) => {
  expect(figuresOf(session, goal, exercises.sitUps)).toMatchObject(figures)
})

test('formats the burnt energy and the duration of an exercise', () => {
  expect(figuresOf({ clock: 0, num: 0 }, count, exercises.sitUps).kcal).toBe('2.60')
  expect(minutesText(3725)).toBe('62:05')
})

const figures = figuresOf({ clock: 0, num: 0 }, count, exercises.shoulderKnee3)
const told = { type: '0', project_id: '6', active_id: 'a', status: 's', unit: '1', my_id: 'm', ai_id: 'i' }

test.each([
  [told, undefined, 'finish', { type: 1, sports_id: 1, accomplish: true }],
  [
    { ...told, type: '1', gym_id: 'g', training_type: '2' },
    undefined,
    'finish',
    { type: 5, gym_id: 'g', training_type: '2' },
  ],
  [{ ...told, style: '6' }, undefined, 'finish', { type: 6, my_id: 'm', ai_id: 'i' }],
  [{ ...told, style: '9', debris_id: 'd' }, undefined, 'finish', { type: 9, debris_id: 'd' }],
  [{ ...told, type: '10', style: '10' }, undefined, 'finish', { type: 10, active_id: 'a', unit: '1', status: 's' }],
  [{ ...told, type: '5' }, undefined, 'sports-finish', { path: 'false', active_id: 'a' }],
  [{ ...told, type: '5' }, 'file:///film', 'sports-finish', { path: 'file:///film', kcal: '12.00' }],
])(
  'after an exercise with the parameters %o and the video %s, opens the right result page',
  (query, video, page, values) => {
    const { target, values: all } = resultPage(figures, exercises.shoulderKnee3, query, video)
    expect(target).toMatch(new RegExp(`/${page}$`))
    expect(all).toMatchObject({ ...values, num: 20, name: '深蹲', project_id: '6' })
  },
)

test.each([
  ['0', 'modelGoalTime', '1:00', { kind: 'time', seconds: 60 }],
  ['0', 'modelGoalTime', '05:30', { kind: 'time', seconds: 330 }],
  ['0', 'modelGoalTime', '0:00', undefined],
  ['0', 'modelGoalTime', 'soon', undefined],
  ['0', 'modelGoalTime', undefined, undefined],
  ['1', 'modelGoalNum', 0, { kind: 'free' }],
  ['2', 'modelGoalNum', '20', { kind: 'count', count: 20 }],
  ['2', 'modelGoalNum', 0, undefined],
])('reads the goal of an exercise of the kind %s from the stored setting %s: %s', (model, key, stored, goal) => {
  writeStorage(key, stored)
  expect(readGoal(model)).toEqual(goal)
})
