/** Goods that are bought with points. Sums and counts may be text. */
export interface Reward {
  id: number
  thumb: string
  name: string
  scoreprice: number | string
  money: number | string
}

export interface RewardDetail extends Reward {
  market_price: string
  pics_text: string[]
  stock: number
  usenum: number
  body: string
  type: number | string
  /** 2 if the goods are picked up at the shop. */
  delivery_method: number | string
  store_address: string
  lat: number | string
  lng: number | string
}

export const rewardKinds: Partial<Record<string, string>> = { 0: '实物商品', 1: '虚拟商品', 2: '积分' }

/** How each place in the app writes a price in points and money. A sum of 0 yuan is left out. */
const priceFormats = {
  tile: (points: string, money: string) => [`${points}积分`, money && `+ ¥ ${money}`],
  page: (points: string, money: string) => [`${points}积分`, money && `+¥${money}`],
  order: (points: string, money: string) => [`${points}积分`, money && `+${money}¥`],
  bill: (points: string, money: string) =>
    money ? [`¥${money}`, Number(points) ? `+${points}积分` : ''] : [`${points}积分`, ''],
}
export type PriceForm = keyof typeof priceFormats

export const pointsPrice = (form: PriceForm, points: number | string, money: number | string) =>
  priceFormats[form](String(points || 0), Number(money) > 0 ? String(money) : '').filter(Boolean)
