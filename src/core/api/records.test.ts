import { expect, test } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { Refusal } from './failures'
import { writeStorage } from '@/platform/storage'
import { listOrEmpty, blankIfRefused, parseList, parseRecord, readStorageAs } from './records'

const model = { title: '', price: 0, batch: [] as number[], host: { name: '' } }

test('replaces missing, null and empty fields of a reply by default values', () => {
  expect(parseRecord({ title: '夜跑', price: '', batch: null, host: [], more: 1 }, model)).toEqual({
    title: '夜跑',
    price: 0,
    batch: [],
    host: { name: '' },
    more: 1,
  })
})

test.each([
  [0, '3', 3],
  [0, '-1.5', -1.5],
  [0, '0', 0],
  [0, '007', '007'],
  [0, '60.00', '60.00'],
  [0, '20261224000000000001', '20261224000000000001'],
  [0, '已结束', '已结束'],
  ['', 13800138000, '13800138000'],
  ['', 0, '0'],
  [false, '0', false],
  [false, 1, true],
  [undefined, '3', '3'],
])('converts a field to the type of its default value: default %j, received %j, result %j', (blank, sent, taken) => {
  expect(parseRecord({ field: sent }, { field: blank })).toEqual({ field: taken })
  expect(parseList([{ field: sent }], { field: blank as typeof sent })).toEqual([{ field: taken }])
})

test('replaces invalid fields of nested records by default values', () => {
  const nested = { host: { id: 0, name: '' }, batch: [{ id: 0, spots: [{ id: 0 }] }] }
  expect(
    parseRecord({ host: { id: '7', name: [1], more: '1' }, batch: [null, '无', { id: '2', spots: null }] }, nested),
  ).toEqual({
    host: { id: 7, name: '', more: '1' },
    batch: [{ id: 2, spots: [] }],
  })
  expect(parseRecord({}, nested)).toEqual({ host: { id: 0, name: '' }, batch: [] })
})

test.each([
  ['null', null],
  ['a list', []],
  ['a text', '没有数据'],
  ['a record with a text in place of a list', { batch: '无' }],
  ['a record with a list in place of a record', { host: [1] }],
  ['a record with a record in place of a text', { title: {} }],
])('throws Refusal if the reply is %s', (_, value) => {
  expect(() => parseRecord(value, model)).toThrow(Refusal)
})

test('treats null or an empty text as an empty list where a list is expected', () => {
  const answers = [null, '', [], { rows: null }, { rows: [null, { id: 1 }] }]
  expect(answers.map(answer => parseList(answer as null))).toEqual([[], [], [], [], [{ id: 1 }]])
  expect(() => parseList('没有数据' as never)).toThrow(Refusal)
})

test('returns an empty list after a refusal, as many servers refuse to send an empty list', async () => {
  const refused = Promise.reject(new Refusal('暂无数据'))
  expect([await listOrEmpty(refused), await blankIfRefused(refused, { height: 0 })]).toEqual([[], { height: 0 }])
  expect(await blankIfRefused(Promise.resolve([]), { height: 0 })).toEqual({ height: 0 })
  await expect(listOrEmpty(Promise.reject(new HttpFailure('request:fail')))).rejects.toThrow(HttpFailure)
})

test.each([
  [undefined, []],
  [null, []],
  ['text', []],
  [{ files: [] }, []],
  [
    [null, 7, {}, { id: 3, files: null }, { files: ['a'] }],
    [{ files: [] }, { id: 3, files: [] }, { files: ['a'] }],
  ],
])('reads a damaged list in the storage without an error: %j becomes %j', (kept, rows) => {
  writeStorage('reports', kept)
  expect(readStorageAs<{ id?: number; files: string[] }[]>('reports', [{ files: [] }])).toEqual(rows)
})
