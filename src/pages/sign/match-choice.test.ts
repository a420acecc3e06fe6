import { expect, test } from 'vitest'
import { readChoice, termsBlank, termsOf } from './match-choice'

const choice = {
  match_id: '4',
  is_cert: 0,
  taskImg: '',
  tranches: { id: 7, name: '公路车组' },
  shortage: { id: 3, tittle: '基础包', site: '东屿灯塔广场', price: '1.00' },
}

test('reads a choice of group and race pack only if it is complete', () => {
  const text = JSON.stringify(choice)
  expect(readChoice(text)).toEqual(choice)
  expect(readChoice(encodeURIComponent(text))).toEqual(choice)
  const halves = [{ match_id: '4' }, { ...choice, shortage: '' }, { ...choice, tranches: { id: '7a' } }]
  for (const half of [undefined, '', '[]', ...halves.map(half => JSON.stringify(half))])
    expect(readChoice(half)).toBeUndefined()
})

test("uses the servers' price for a race, even if the previous page passed on another price", () => {
  const material = { id: 3, title: '基础包', address: '' }
  const batch = [
    { id: 6, name: '', player_num: 0, people_num: 1, batch_material: [{ price: '9.00', material }] },
    { id: 7, name: '', player_num: 0, people_num: 1, batch_material: [{ price: '0.00', material }] },
  ]
  expect(termsOf(choice, { ...termsBlank, batch, is_cert: '1' })).toEqual({
    price: '0.00',
    isFree: true,
    needsName: true,
  })
  // Ids that come from a page's address may be text.
  const typed = JSON.stringify(choice).replace(/:(7|3),/g, ':"$1",')
  expect(termsOf(readChoice(typed)!, { ...termsBlank, batch }).price).toBe('0.00')
  expect(termsOf(choice, termsBlank)).toEqual({ price: '1.00', isFree: false, needsName: false })
})
