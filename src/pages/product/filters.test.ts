import { expect, it } from 'vitest'
import { conditionsOf, newFilters, fillInOptions, toggleChoice, type Filters } from './filters'

const option = (name: string, id?: number) => ({ name, id, choice: false })

it.each<[string, (filters: Filters) => void, object[]]>([
  ['by nothing before the first choice', () => {}, []],
  [
    'from a lowest price on',
    ({ price }) => (price.low = '300'),
    [{ name: 'price', value: '300,99999999', op: 'BETWEEN' }],
  ],
  ['up to a highest price', ({ price }) => (price.high = 50), [{ name: 'price', value: '0,50', op: 'BETWEEN' }]],
  [
    'by a range of prices',
    ({ price }) => Object.assign(price, { low: '10', high: '99' }),
    [{ name: 'price', value: '10,99', op: 'BETWEEN' }],
  ],
  [
    "by a chosen province rather than the user's own",
    ({ sameCity, city }) => {
      Object.assign(sameCity, { name: '澜东省', choice: true })
      toggleChoice(city, city[8])
    },
    [{ name: 'shop.city', value: '%浙江%', op: 'LIKE' }],
  ],
  ["by the user's own province only once it is known", ({ sameCity }) => toggleChoice([sameCity], sameCity), []],
  [
    'by the last chosen value of each group',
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
])('filters goods as the user chooses: %s', (_, choose, wanted) => {
  const filters = newFilters()
  choose(filters)
  expect(conditionsOf(filters)).toEqual(wanted)
})

it('preserves the chosen filters when the options are loaded again', () => {
  const filters = newFilters()
  const found = { brand: [{ id: 1, name: '鸢江' }], attribute: [{ name: '面料', value: [{ name: '棉' }] }] }
  fillInOptions(filters, found)
  toggleChoice(filters.brand, filters.brand[0])
  filters.attribute[0].fold = true
  fillInOptions(filters, found)
  expect([filters.brand[0].choice, filters.attribute[0].fold]).toEqual([true, true])
})
