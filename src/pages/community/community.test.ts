import { beforeEach, expect, it, vi } from 'vitest'
import { Refusal } from '@/core/api/failures'
import { changeCommunity, fetchCommunity } from './community'

const start = { id: 7, title: '早八跑团', remark: '', isAuth: 0, city: 'Quenlo市' }
let stored: typeof start
beforeEach(() => (stored = { ...start }))

vi.mock('@/core/api/v1', () => ({
  v1: {
    sports_groupDetail: async () => ({ ...stored }),
    async sportsGroupEdit(fields: Partial<typeof start>) {
      if (fields.title === '栖云山野') throw new Refusal('该社群名称已存在')
      stored = { ...stored, ...fields }
    },
  },
}))

it('changes one setting of a community without overwriting the changes of other users', async () => {
  stored.remark = '雨天也跑'
  const both = [changeCommunity('7', { title: '早九跑团' }), changeCommunity('7', { isAuth: 1 })]
  // A load right after a change already returns the new settings.
  expect(await fetchCommunity('7')).toMatchObject({ title: '早九跑团', isAuth: 1 })
  await Promise.all(both)
  expect(stored).toMatchObject({ title: '早九跑团', remark: '雨天也跑', isAuth: 1, city: 'Quenlo市' })
})

it('saves a change even if the servers have refused the previous change', async () => {
  const refused = changeCommunity('7', { title: '栖云山野' })
  const next = changeCommunity('7', { remark: '八点前散' })
  await expect(refused).rejects.toThrow('该社群名称已存在')
  await next
  expect(stored).toMatchObject({ title: '早八跑团', remark: '八点前散' })
})
