import { expect, it, vi } from 'vitest'
import { useComments, type Comment } from './comments'

vi.mock('@/ui/actions/creation', () => ({
  useCreation: (describe: (text: string) => { create(): unknown }) => (text: string) => describe(text).create(),
}))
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

it('still shows a new comment if a refresh that began before it ends after it', async () => {
  const stored = [1]
  const thread = (id: number) => ({ ...comment(id), answers: [], pages: 0, hasMore: false })
  const { threads, send } = useComments({
    async list() {
      const data = stored.map(thread)
      await new Promise(resolve => setTimeout(resolve, 20))
      return { data, last_page: 1 }
    },
    send: async () => (stored.unshift(2), thread(2)),
    find: async () => undefined,
    like: async () => undefined,
  })
  await threads.restart()
  const refreshed = threads.refresh()
  await send('加油')
  await refreshed
  await vi.waitUntil(() => !threads.busy)
  expect(threads.rows.map(({ id }) => id)).toEqual([2, 1])
})
