import { expect, it, vi } from 'vitest'
import { useComments, type Comment } from './comments'

vi.mock('@/ui/actions/creation', () => ({ useCreation: () => vi.fn() }))
vi.mock('@/platform/pages', async original => ({ ...(await original<object>()), useDraft: (start: object) => start }))

const comment = (id: number): Comment => ({ id, content: `${id}`, time: '', likes: 0, isLiked: false })

it('still shows the open replies to a comment after a refresh, except for deleted ones', async () => {
  const answers = [11, 12, 13].map(comment)
  const { threads, loadAnswers } = useComments({
    list: async () => ({ data: [{ ...comment(1), answers: [], pages: 0, hasMore: true }], last_page: 1 }),
    answers: async (_, page) => ({ answers: answers.slice(2 * page - 2, 2 * page), hasMore: page < 2 }),
    send: async () => undefined,
    find: async () => undefined,
    like: async () => undefined,
  })
  const shown = () => threads.rows[0].answers.map(({ id }) => id)
  await threads.restart()
  expect(shown()).toEqual([])
  await loadAnswers(threads.rows[0])
  answers.shift()
  await threads.refresh()
  expect(shown()).toEqual([12, 13])
})
