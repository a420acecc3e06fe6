import { expect, it } from 'vitest'
import { readBlockPage } from './common'

it('reads the layout of a shop page even if its empty values have the wrong type', () => {
  const item = [
    null,
    { type: 'menu', name: '类目', params: [], style: null, data: '' },
    { type: 'goods', data: [null, {}, []] },
  ]
  expect(readBlockPage({ page: { params: '', style: { pageBackgroundColor: '#fff' } }, item })).toEqual({
    page: { params: {}, style: { pageBackgroundColor: '#fff' } },
    item: [
      { type: 'menu', name: '类目', params: {}, style: {}, data: [] },
      { type: 'goods', name: '', params: {}, style: {}, data: [{}, {}] },
    ],
  })
  expect(readBlockPage([])).toBeUndefined()
})
