import { expect, test } from 'vitest'
import { isFever, isOutOfRange, symptomsOf } from './clock-in'

test('treats body temperatures up to 36 °C or above 37.3 °C as abnormal', () => {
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

test("lists symptoms in their fixed order, and other symptoms in the user's own words", () => {
  expect(symptomsOf([5, 1], '牙疼')).toEqual([
    { id: 1, value: '喘憋、呼吸急促' },
    { id: 5, value: '牙疼' },
  ])
  expect(symptomsOf([5], '')).toEqual([{ id: 5, value: '其他症状' }])
})
