import { expect, it } from 'vitest'
import { conditionsOf, newFilters, fillInOptions, toggleChoice, type Filters } from './filters'

const option = (name: string, id?: number) => ({ name, id, choice: false })

it.each<[string, (filters: Filters) => void, object[]]>([
  ['nothing', () => {}, []],
  [
    'the lowest price alone',
    ({ price }) => (price.low = '300'),
    [{ name: 'price', value: '300,99999999', op: 'BETWEEN' }],
  ],
  ['the highest price alone', ({ price }) => (price.high = 50), [{ name: 'price', value: '0,50', op: 'BETWEEN' }]],
  [
    'a range of prices',
    ({ price }) => Object.assign(price, { low: '10', high: '99' }),
    [{ name: 'price', value: '10,99', op: 'BETWEEN' }],
  ],
  [
    'a province rather than the own one',
    ({ sameCity, city }) => {
      Object.assign(sameCity, { name: '澜东省', choice: true })
      toggleChoice(city, city[8])
    },
    [{ name: 'shop.city', value: '%浙江%', op: 'LIKE' }],
  ],
  ['the own province before it is known', ({ sameCity }) => toggleChoice([sameCity], sameCity), []],
  [
    'one value a group, the last one',
    ({ attribute }) => {
      attribute.push({ name: '面料', fold: true, value: [option('棉'), option('羊毛')] })
      attribute.push({ name: '袖长', fold: true, value: [option('长袖')] })
      for (const [group, at] of [
        [0, 0],
        [0, 1],
        [1, 0],
      ])
        toggleChoice(attribute[group].value, attribute[group].value[at])
    },
    [{ name: 'category_attribute', value: '%羊毛%,%长袖%', op: 'LIKE' }],
  ],
])('filters by %s', (_, choose, wanted) => {
  const filters = newFilters()
  choose(filters)
  expect(conditionsOf(filters)).toEqual(wanted)
})

it('keeps what is chosen while the options are asked for again', () => {
  const filters = newFilters()
  const found = { brand: [{ id: 1, name: '鸢江' }], attribute: [{ name: '面料', value: [{ name: '棉' }] }] }
  fillInOptions(filters, found)
  toggleChoice(filters.brand, filters.brand[0])
  filters.attribute[0].fold = true
  fillInOptions(filters, found)
  expect([filters.brand[0].choice, filters.attribute[0].fold]).toEqual([true, true])
})
