import { shop } from '@/core/api/shop'
import { parseRecord } from '@/core/api/records'
import { readBlockPage } from '@/core/shop/common'
import { statistics } from '@/core/shop/statistics'
import { toggleTo } from '@/core/api/toggle-to'
import { useToggle } from '@/ui/actions/toggle'

export interface ShopShelf {
  id: number
  name: string
  childlist?: ShopShelf[] | null
}

const blankShop = {
  ...{ id: 0, shopname: '', avatar: '', city: '', bio: '' },
  follow: false as boolean | number,
  like: 0,
}
type ShopRecord = typeof blankShop

export async function fetchShopPage(id?: string) {
  const found = parseRecord(await shop.shopPage({ id }), {
    shop: {} as object,
    category: [] as ShopShelf[],
    page: undefined as unknown,
  })
  return { ...found, shop: parseRecord(found.shop, blankShop), page: readBlockPage(found.page) }
}

/** Follows or unfollows the shop that a page shows. `counted`: also changes the user's number of followed shops. */
export const useShopFollow = (now: () => ShopRecord | undefined, counted = false) =>
  useToggle({
    now,
    isOn: ({ follow }) => !!follow,
    show: (record, on) => {
      record.follow = on
      record.like = Number(record.like) + (on ? 1 : -1)
      if (counted) statistics.add('dynamic', { concern: on ? 1 : -1 })
    },
    send: ({ id }, on) => toggleTo(on, () => shop.followShop({ id })),
  })
