import { expect, it, vi } from 'vitest'
import { usePostComments } from './comments'

let all = Array.from({ length: 14 }, (_, id) => ({ id }))
vi.mock('@/core/api/addon', () => ({
  addon: {
    communityReview: async ({ page }: { page: number }) => ({
      data: all.slice(page * 10 - 10, page * 10),
      last_page: 2,
    }),
    deleteComments: async ({ post_id }: { post_id: number }) => void (all = all.filter(({ id }) => id !== post_id)),
  },
}))
vi.mock('@/ui/actions/creation', () => ({ useCreation: () => vi.fn() }))
vi.mock('@/platform/pages', async original => ({ ...(await original<object>()), useDraft: (start: object) => start }))

it('skips no comment when it loads the next page after a comment was deleted', async () => {
  const { threads, remove } = usePostComments(1, () => {})
  await threads.restart()
  await remove(threads.rows[2])
  await vi.waitFor(() => expect(threads.busy).toBe(false))
  await threads.more()
  expect(threads.rows.map(({ id }) => id)).toEqual(all.map(({ id }) => id))
})
