import { expect, test } from 'vitest'
import { Refusal } from './failures'
import { take, takeRows } from './records'

const model = { title: '', price: 0, batch: [] as number[], host: { name: '' } }

test('what is missing, null or empty comes from the model, and numbers may come as text', () => {
  expect(take({ title: '夜跑', price: '80', batch: null, host: [], more: 1 }, model)).toEqual({
    title: '夜跑',
    price: '80',
    batch: [],
    host: { name: '' },
    more: 1,
  })
})

test.each([
  ['nothing', null],
  ['a list', []],
  ['a text', '没有数据'],
  ['a text in place of a list', { batch: '无' }],
  ['a list in place of a record', { host: [1] }],
  ['a record in place of a word', { title: {} }],
])('%s is refused', (_, value) => {
  expect(() => take(value, model)).toThrow(Refusal)
})

test('an empty list may come as nothing at all, another text may not', () => {
  const answers = [null, [], { rows: null }, { rows: [null, { id: 1 }] }]
  expect(answers.map(takeRows)).toEqual([[], [], [], [{ id: 1 }]])
  expect(() => takeRows('没有数据')).toThrow(Refusal)
})
