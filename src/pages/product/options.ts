import { computed, ref } from 'vue'
import type { Sku } from '@/core/shop/cart'

export interface OptionGroup {
  id: number
  name: string
  item: { name: string }[]
}
export type PricedSku = Sku & { market_price?: number | string }

interface Offer {
  sku: PricedSku[]
  spu: OptionGroup[]
  price: number | string
}

/**
 * Whether the goods exist with this option and those chosen in the other groups, such as size and colour. They may be
 * sold out.
 */
const isOffered = (skus: PricedSku[], chosen: string[], group: number, option: string) =>
  skus.some(
    ({ difference }) =>
      difference[group] === option &&
      difference.every((name, at) => at === group || !chosen[at] || chosen[at] === name),
  )

/** Lets the user choose one option in each group, such as size and colour. If there is only one, it is chosen. */
export function useOptions(offer: () => Offer | undefined) {
  const picks = ref<string[]>([])
  const last = ref<PricedSku>()

  const chosen = computed(() =>
    (offer()?.spu ?? []).map(({ item }, group) => picks.value[group] ?? (item.length === 1 ? item[0].name : '')),
  )
  const isComplete = computed(() => chosen.value.every(Boolean))
  const groups = computed(() => {
    const { spu = [], sku = [] } = offer() ?? {}
    return spu.map(({ id, name, item }, group) => ({
      id,
      name,
      options: item.map(({ name }) => ({
        name,
        isOn: chosen.value[group] === name,
        isOff: !isOffered(sku, chosen.value, group, name),
      })),
    }))
  })

  /** The chosen item with its present price and stock. While the choice is incomplete, the last complete one stays. */
  const sku = computed((): PricedSku | undefined => {
    const given = offer()
    if (!given) return undefined
    if (!given.spu.length) return given.sku[0] ?? { price: given.price, difference: [] }
    const isNamed = ({ difference }: PricedSku) => chosen.value.every((name, at) => difference[at] === name)
    const isLast = ({ id }: PricedSku) => id === last.value?.id
    return given.sku.find(isComplete.value ? isNamed : isLast) ?? last.value
  })

  /** Chooses an option or, if it was chosen already, deselects it. `sku` stays until the choice is complete again. */
  function pick(group: number, name: string) {
    if (groups.value[group]?.options.find(option => option.name === name)?.isOff) return
    last.value = sku.value
    picks.value[group] = chosen.value[group] === name ? '' : name
  }

  return { groups, chosen, isComplete, sku, pick }
}
