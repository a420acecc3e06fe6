import { expect, it } from 'vitest'
import { codeOf, districtOf } from './districts'

it.each([
  ['浙江省', '杭州市', '西湖区', '330106'],
  // Four districts of the country are called 鼓楼区.
  ['江苏省', '南京市', '鼓楼区', '320106'],
  ['广东省', '东莞市', '南城街道', '441900'],
  ['海南省', '儋州市', '那大镇', '460400'],
  ['澜东省', 'Quenlo市', '松陵区', '470103'],
])('finds the code of the district %s %s %s', (province, city, area, code) =>
  expect(codeOf({ province, city, area })).toBe(code),
)

it.each([
  ['330106', { province: '浙江省', city: '杭州市', area: '西湖区' }],
  ['110105', { province: '北京市', city: '北京市', area: '朝阳区' }],
  ['470103', { province: '澜东省', city: 'Quenlo市', area: '松陵区' }],
  // Codes of whole cities.
  ['470100', undefined],
  ['441900', undefined],
])('finds the district with the code %s: %j', (code, district) => expect(districtOf(code)).toEqual(district))
