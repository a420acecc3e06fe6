import { reactive } from 'vue'
import { shop } from '../api/shop'
import { inBackground } from '../failures'

export interface CartGoods {
  shop_id: number
  shop_name: string
  goods_id: number
  title: string
  image: string
  /** The chosen options. */
  sku: { id: number; price: string; stock: number; difference: string[] }
  sku_id: number
  number: number
  sum: number
  /** 1: by courier, 2: fetched from the shop. */
  delivery_method: 1 | 2
  checked: boolean
}

export interface CartShop {
  shop_id: number
  shop_name: string
  check: boolean
  products: CartGoods[]
}

const state = reactive({ list: [] as CartShop[] })

/** What the user put aside in the shop. */
export const cart = {
  state,
  get() {
    inBackground(async () => (state.list = await shop.cart<CartShop[]>()))
  },
}
