/** Goods as every list of the shop has them. */
export interface GoodsRow {
  id: number
  title: string
  image: string
  price: number | string
  market_price?: number | string
  sales?: number
}
