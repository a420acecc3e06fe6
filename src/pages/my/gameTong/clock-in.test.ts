import { expect, test } from 'vitest'
import { isFever, isOutOfRange, symptomsOf } from './clock-in'

test('a temperature is odd above 37.3 and up to 36; what is no number is not', () => {
  const said = ['37.3', '37.4', '36', '36.1', '35.8', '三十七'].map(text => [isFever(text), isOutOfRange(text)])
  expect(said).toEqual([
    [false, false],
    [true, true],
    [false, true],
    [false, false],
    [false, true],
    [false, false],
  ])
})

test('symptoms go in the order of the list, the last one in the words that were typed', () => {
  expect(symptomsOf([5, 1], '牙疼')).toEqual([
    { id: 1, value: '喘憋、呼吸急促' },
    { id: 5, value: '牙疼' },
  ])
  expect(symptomsOf([5], '')).toEqual([{ id: 5, value: '其他症状' }])
})
