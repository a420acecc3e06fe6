import { expect, it, vi } from 'vitest'
import { followOf, noteFollow, toggleFollow } from './follows'

const sent = vi.hoisted(() => [] as string[])
vi.mock('@/core/api/addon', () => {
  const note = (name: string) => async (fields: object) => void sent.push([name, ...Object.values(fields)].join(' '))
  return { addon: { newfollow: note('follow'), canceling: note('leave'), cancelfollow: note('end record') } }
})

it('lets the user unfollow, follow and unfollow the same person in a row', async () => {
  for (let times = 0; times < 3; times++) {
    noteFollow(7, times !== 1, '31')
    await toggleFollow(followOf(7)!)
  }
  expect(sent).toEqual(['end record 31', 'follow 7', 'leave 7'])
})
