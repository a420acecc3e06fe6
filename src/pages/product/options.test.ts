import { expect, it } from 'vitest'
import { useOptions } from './options'

const groups = (...items: string[][]) =>
  items.map((names, id) => ({ id, name: String(id), item: names.map(name => ({ name })) }))
const skus = (...choices: string[]) =>
  choices.map((text, id) => ({ id, price: id + 1, stock: 0, difference: text.split('/') }))
const opened = (...[spu, sku]: [ReturnType<typeof groups>, ReturnType<typeof skus>]) => {
  const options = useOptions(() => ({ spu, sku, price: '9.90' }))
  return {
    ...options,
    off: () => options.groups.value.flatMap(({ options }) => options.filter(({ isOff }) => isOff).map(o => o.name)),
  }
}

it('offers only options that exist together with those already chosen', () => {
  const { pick, off, sku, isComplete } = opened(groups(['红', '蓝', '绿'], ['S', 'M']), skus('红/S', '红/M', '蓝/S'))
  expect(off()).toEqual(['绿'])
  pick(0, '蓝')
  expect(off()).toEqual(['绿', 'M'])
  pick(1, 'M')
  expect(isComplete.value).toBe(false)
  pick(1, 'S')
  expect(sku.value?.id).toBe(2)
  pick(0, '红')
  expect([sku.value?.id, off()]).toEqual([0, ['绿']])
  pick(0, '红')
  // The price and stock of the last complete choice are still shown.
  expect([sku.value?.id, isComplete.value]).toEqual([0, false])
})

it("doesn't confuse options of the same name in two groups", () => {
  const sizes = ['S', 'M', 'L']
  const { off, groups: shown } = opened(groups(sizes, sizes), skus('S/M', 'M/L'))
  expect(off()).toEqual(['L', 'S'])
  expect(shown.value[0].options[2].isOff).toBe(true)
})

it('ignores a price that belongs to no option of the goods', () => {
  const [sold] = skus('红/S')
  const { off } = opened(groups(['红', '蓝'], ['S']), [{ ...sold, difference: [] }, sold])
  expect(off()).toEqual(['蓝'])
})

it('preselects the only option of a group', () => {
  const { pick, sku, isComplete } = opened(groups(['红'], ['S', 'M']), skus('红/S', '红/M'))
  expect([sku.value, isComplete.value]).toEqual([undefined, false])
  pick(1, 'M')
  expect(sku.value?.id).toBe(1)
  pick(0, '红')
  expect([sku.value?.id, isComplete.value]).toEqual([1, false])
})

it('needs no choice for goods without options', () => {
  expect(opened([], []).sku.value).toEqual({ price: '9.90', difference: [] })
  const { sku, isComplete } = opened([], skus(''))
  expect([sku.value?.price, isComplete.value]).toEqual([1, true])
})
