import type { Coupon } from '@/ui/shop/coupon'
import type { DeliveryMethod } from '@/core/shop/cart'
import type { GoodsRow } from '@/ui/shop/goods'
import type { OptionGroup, PricedSku } from './options'

export interface Review {
  id: number
  user: { avatar: string; nickname: string } | null
  score: number | string
  content: string
  /** The options that the buyer chose, such as size and colour. */
  suk: string
  images: string[] | null
  createtime?: number
}

export interface Seller {
  shopname: string
  avatar: string
  /** Province, city and district of the shop, separated by "/". */
  city: string
  isself: number | string
  like: number | string
  score_describe: number | string
  score_service: number | string
  score_logistics: number | string
  service_ids: { id: number; name: string; description: string }[]
}

/** The fields of goods that pages need, with blank values. */
export const blankGoods = {
  ...{ id: 0, shop_id: 0, shop_category_id: 0 as number | string, title: '', description: '', image: '' },
  price: '0' as number | string,
  market_price: '0' as number | string,
  sales: 0,
  follow: false as boolean | number,
  images: [] as string[],
  freight: { price: '0' as number | string },
  sku: [{ price: '0', difference: [''] }] as PricedSku[],
  spu: [{ id: 0, name: '', item: [{ name: '' }] }] as OptionGroup[],
  coupon: [] as Coupon[],
  ...{ comment: 0, praise: 0, moderate: 0, negative: 0 },
  comment_list: { data: [{}] } as { data: Review[]; figure?: number; tag?: Record<string, number> },
  brand: {} as { name?: string },
  category_attribute: {} as Record<string, string>,
  shop: { shopname: '', avatar: '', city: '', service_ids: [{ id: 0, name: '', description: '' }] } as Seller,
  shop_recommend: [] as GoodsRow[],
  isLive: undefined as { id: number } | undefined,
  delivery_method: [1] as DeliveryMethod[],
  content: '',
}
export type Goods = typeof blankGoods

/** The price before any options are chosen, such as "20" or "20-35". `was`: the market price, but only if higher. */
export function priceRange({ sku, price, market_price }: Pick<Goods, 'sku' | 'price' | 'market_price'>) {
  const offers = sku.length ? sku : [{ price, market_price }]
  const prices = offers.map(({ price }) => Number(price))
  const [low, high] = [Math.min(...prices), Math.max(...prices)]
  const was = Math.max(...offers.map(({ market_price }) => Number(market_price ?? 0)))
  return { price: low === high ? String(low) : `${low}-${high}`, was: was > high ? was : undefined }
}

/** Percentage of good reviews, rounded down. */
export const praiseRate = ({ comment, praise }: Pick<Goods, 'comment' | 'praise'>) =>
  Number(comment) ? Math.trunc((Number(praise) / Number(comment)) * 100) : 0
