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

/** Options that are offered together with what is chosen in the other groups; whether they are in stock says nothing. */
const isOffered = (skus: PricedSku[], chosen: string[], group: number, option: string) =>
  skus.some(
    ({ difference }) =>
      difference[group] === option &&
      difference.every((name, at) => at === group || !chosen[at] || chosen[at] === name),
  )

/** The choice of one option in each group, which together name what is bought. */
export function useOptions(offer: () => Offer | undefined) {
  const picks = ref<string[]>([])
  const last = ref<PricedSku>()

  const groups = computed(() => {
    const { spu = [], sku = [] } = offer() ?? {}
    return spu.map(({ id, name, item }, group) => ({
      id,
      name,
      options: item.map(({ name }) => ({
        name,
        isOn: picks.value[group] === name,
        isOff: !isOffered(sku, picks.value, group, name),
      })),
    }))
  })
  const chosen = computed(() => groups.value.map((_, group) => picks.value[group] ?? ''))
  const isComplete = computed(() => chosen.value.every(Boolean))

  /** As it is known now: prices and stock change while somebody chooses. Without options there is nothing to choose. */
  const sku = computed((): PricedSku | undefined => {
    const given = offer()
    if (!given) return undefined
    if (!given.spu.length) return given.sku[0] ?? { price: given.price, difference: [] }
    return last.value && (given.sku.find(({ id }) => id === last.value!.id) ?? last.value)
  })

  /** Chooses an option, or gives it up again. What was last complete stays to be seen. */
  function pick(group: number, name: string) {
    if (groups.value[group]?.options.find(option => option.name === name)?.isOff) return
    picks.value[group] = picks.value[group] === name ? '' : name
    if (!isComplete.value) return
    last.value = offer()?.sku.find(({ difference }) => chosen.value.every((name, at) => difference[at] === name))
  }

  return { groups, chosen, isComplete, sku, pick }
}
