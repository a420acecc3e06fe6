import { expect, test } from 'vitest'
import { exercisePage } from './launch'

const launch = { path: 'jump6', project_id: 1, model: 2, active_id: 7, status: '5', unit: '2' } as const
const detail = { title: '跳绳', jump: 'childJump6', project_id: 1 }

test.each([
  ['1', 'PoseAICode/jump6-0', { type: 1, model: 2 }],
  ['5', 'PoseAICode/jump6-0', { type: 5, ifrecord: false, active_id: 7, status: '5', unit: '2' }],
  ['6', 'PoseAICode/jump6-0', { type: 0, style: 6 }],
  ['10', 'PoseAICode/jump6-0', { type: 10, style: 10, active_id: 7 }],
  ['0', 'sport/model', { title: '跳绳', url: 'childJump6', project_id: 1 }],
])('an exercise that is started with type %s opens the page %s', (type, target, values) => {
  const goal = exercisePage({ ...launch, type }, detail)
  expect(goal).toMatchObject({ target: `/pages/${target}`, values })
})

test('opens the default page of an exercise if no other page is given', () => {
  const piece = { type: '9', path: '', debris_id: 3 }
  expect(exercisePage(piece, detail)).toMatchObject({ target: '/pages/PoseAICode/childJump6-0', values: { style: 9 } })
  expect(exercisePage(piece, {})).toBeFalsy()
  expect(exercisePage(undefined, {})).toBeFalsy()
})
