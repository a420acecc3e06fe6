import { computed, reactive, ref, watch } from 'vue'
import { readStorage, storageInfo, writeStorage } from '@/platform/storage'
import { shop } from '../api/shop'
import { bcadd, bcmul } from '../values/decimal'
import { inBackground, Refusal } from '../api/failures'
import { parseList, parseRecord } from '../api/records'
import { session } from '../session/session'
import { toggleTo } from '../api/toggle-to'
import { statistics } from './statistics'

/** 1: by courier, 2: fetched from the shop. */
export type DeliveryMethod = 1 | 2

/** One variant of some goods, such as a size and a colour. */
export interface Sku {
  /** Undefined for goods without options. */
  id?: number
  price: number | string
  stock?: number | string | null
  /** The options of this variant, such as its size and its colour. */
  difference: string[]
}

export interface CartGoods {
  shop_id: number
  shop_name: string
  goods_id: number
  title: string
  image: string
  sku: Sku
  sku_id?: number
  number: number
  sum: number
  delivery_method?: DeliveryMethod
  checked: boolean
  /** The price when the goods were put into the cart. Undefined if the price is still the same. */
  before?: number | string
  /** How many pieces the user wanted. Undefined unless fewer are in stock. */
  wanted?: number
  /** Whether the shop refuses to sell the goods at present, whatever the stock says. */
  isRefused?: boolean
}

export interface CartShop {
  shop_id: number
  shop_name: string
  check: boolean
  /**
   * Whether the goods of this shop can't be ticked because goods of another shop are ticked. An order is for one shop,
   * or for the whole cart.
   */
  locked: boolean
  products: CartGoods[]
}

/** The fields that are needed to order goods from the cart. */
export type OrderFields = Pick<CartGoods, 'goods_id' | 'number' | 'sku_id' | 'delivery_method'>

const blankGoods = {
  ...{ shop_id: 0, shop_name: '', goods_id: 0, title: '', image: '', number: 1, sum: 0, checked: false },
  sku: { price: 0, difference: [''] },
}

const goods = ref<CartGoods[]>([])
const operate = ref(false)

const CART_KEY_PREFIX = 'fenwshop:cart:'
const keyOf = (user?: number) => CART_KEY_PREFIX + user
/**
 * Storage keys of the carts of all users. No server has a copy, so clearing the cache leaves them. A sign-out removes
 * them.
 */
export const cartKeys = () => storageInfo().keys.filter(key => key.startsWith(CART_KEY_PREFIX))

/** Reads one stored row. A broken row is left out: otherwise the cart couldn't be opened, nor the row be removed. */
function readGoods(row: unknown): CartGoods[] {
  try {
    const read: CartGoods = parseRecord(row, blankGoods)
    return read.goods_id ? [read] : []
  } catch {
    return []
  }
}

function storedGoods() {
  const { id } = session.vuex_user
  const rows = id ? readStorage<unknown[]>(keyOf(id)) : undefined
  return Array.isArray(rows) ? rows.flatMap(readGoods) : []
}

watch(
  () => session.vuex_user.id,
  () => (goods.value = storedGoods()),
  { immediate: true, flush: 'sync' },
)

/** Reads the cart again, as another tab may have changed it. A guest's cart isn't stored. */
const reloadCart = () => session.vuex_user.id && (goods.value = storedGoods())

function changeCart(update: () => void) {
  reloadCart()
  update()
  if (session.vuex_user.id) writeStorage(keyOf(session.vuex_user.id), goods.value)
}

const orderFields = ({ goods_id, number, sku_id, delivery_method }: CartGoods): OrderFields => ({
  goods_id,
  number,
  sku_id,
  delivery_method,
})

const isSame = (one: OrderFields, other: OrderFields) =>
  Number(one.goods_id) === Number(other.goods_id) &&
  Number(one.sku_id ?? 0) === Number(other.sku_id ?? 0) &&
  (one.delivery_method ?? 1) === (other.delivery_method ?? 1)

/** Returns how many pieces are in stock; `Infinity` if the shop doesn't say. */
export const stockOf = ({ stock }: Sku) => (stock == null || stock === '' ? Infinity : Number(stock))

export const isSoldOut = ({ sku, isRefused }: CartGoods) => !!isRefused || stockOf(sku) <= 0

/** Whether some goods can be ticked: sold-out ones only while the user edits the cart, to remove them. */
export const mayTick = (row: CartGoods) => operate.value || !isSoldOut(row)

const isTicked = (row: CartGoods) => row.checked && mayTick(row)
const ticked = computed(() => goods.value.filter(isTicked))

const list = computed(() => {
  const ids = [...new Set(goods.value.map(({ shop_id }) => shop_id))]
  const shops = ids.map(id => goods.value.filter(({ shop_id }) => shop_id === id))
  // Names of the shops with ticked goods. A shop may have been renamed: its name comes from the goods that were added
  // last.
  const names = new Set(shops.filter(products => products.some(isTicked)).map(([{ shop_name }]) => shop_name))
  return shops.map((products): CartShop => {
    const [{ shop_id, shop_name }] = products
    const open = products.filter(mayTick)
    return {
      shop_id,
      shop_name,
      products,
      check: open.length > 0 && open.every(({ checked }) => checked),
      locked: names.size > 0 && !names.has(shop_name),
    }
  })
})

function setNumber(row: CartGoods, number: number) {
  row.number = Math.max(1, Math.min(number, stockOf(row.sku)))
  row.sum = bcmul(row.sku.price, row.number)
}

const addTo = (row: CartGoods, more: number) =>
  changeCart(() => {
    const own = goods.value.find(other => isSame(row, other))
    if (!own) return
    own.wanted = undefined
    setNumber(own, own.number + more)
  })

const tick = (rows: CartGoods[], checked: boolean) =>
  changeCart(() => {
    for (const row of goods.value) if (rows.some(other => isSame(row, other))) row.checked = checked && mayTick(row)
  })

const remove = (rows: OrderFields[]) =>
  changeCart(() => (goods.value = goods.value.filter(row => !rows.some(other => isSame(row, other)))))

/** The user's shopping cart. Only the phone stores it, separately for each user. */
export const cart = reactive({
  list,
  /** Number of ticked rows. */
  allnum: computed(() => ticked.value.length),
  allsum: computed(() => ticked.value.reduce<number>((sum, row) => bcadd(sum, row.sum), 0)),
  cartnum: computed(() => goods.value.length),
  /** Whether all goods are ticked, apart from those that can't be. */
  status: computed(() => ticked.value.length > 0 && goods.value.every(row => row.checked || !mayTick(row))),
  /** Whether the user edits the cart, to remove goods or to move them to the favourites. */
  operate,

  /** Adds goods. If the cart already has the same variant with the same delivery, only its number grows. */
  add: (given: Omit<CartGoods, 'checked' | 'sum'>) =>
    changeCart(() => {
      const known = goods.value.find(row => isSame(row, given))
      if (!known) return goods.value.unshift(...readGoods({ ...given, sum: bcmul(given.sku.price, given.number) }))
      Object.assign(known, { sku: given.sku, before: undefined, wanted: undefined, isRefused: undefined })
      setNumber(known, known.number + given.number)
    }),
  bcadd: (row: CartGoods) => addTo(row, 1),
  bcsub: (row: CartGoods) => addTo(row, -1),
  choose: (row: CartGoods) => tick([row], !row.checked),
  shopchoose: ({ products, check }: CartShop) => tick(products, !check),
  cartchoose: () => tick(goods.value, !cart.status),
  /** The ticked goods, as the checkout takes them. */
  settlement: () => ticked.value.map(orderFields),
  /** Removes the goods that were ordered or, without an argument, all ticked ones. */
  del: (rows: OrderFields[] = ticked.value) => remove(rows),
  empty: () => remove(goods.value),

  /** The ticked goods become favourites and leave the cart. */
  async move() {
    let refusal: Refusal | undefined
    for (const row of ticked.value) {
      try {
        await toggleTo(true, () => shop.favourite({ id: row.goods_id }))
        remove([row])
      } catch (error) {
        // If the shop no longer sells these goods, they stay in the cart, and the next ones are moved nevertheless.
        if (!(error instanceof Refusal)) throw error
        refusal = error
      }
    }
    statistics.get()
    if (refusal) throw refusal
  },

  /** Loads the current prices and stock. */
  renew() {
    reloadCart()
    if (!goods.value.length) return
    void inBackground(async () => {
      const priced = await pricesOf(goods.value)
      changeCart(() => {
        for (const row of goods.value) {
          const now = priced.find(
            ({ id, sku }) =>
              Number(id) === Number(row.goods_id) && (!row.sku_id || Number(sku.id) === Number(row.sku_id)),
          )
          if (now) updateGoods(row, now)
        }
      })
    })
  },
})

interface Priced {
  id: number
  sku: Sku
  isRefused?: boolean
}

async function askPrices(rows: CartGoods[]) {
  const reply = await shop.priceOrder<{ orderData?: { lists?: { products: Priced[] }[] } }>({
    data: rows.map(orderFields),
  })
  const lists = reply?.orderData?.lists
  if (!Array.isArray(lists)) return []
  const shops = parseList(lists, { products: [{ id: 0, sku: { price: '', difference: [] } }] })
  return shops.flatMap(({ products }) => products).filter(({ sku }) => sku.price !== '')
}

/**
 * Loads the prices. The shop refuses the request if some goods are no longer sold. Then the price of each is requested
 * separately.
 */
async function pricesOf(rows: CartGoods[]) {
  try {
    return await askPrices(rows)
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    const answers = await Promise.allSettled(rows.map(row => askPrices([row])))
    const isGone = (at: number) => answers[at].status === 'rejected' && answers[at].reason instanceof Refusal
    // If the shop refuses each single request, too, the reason isn't that some goods are no longer sold.
    if (rows.every((_, at) => isGone(at))) throw error
    return answers.flatMap((answer, at) => {
      if (answer.status === 'fulfilled') return answer.value
      const { goods_id: id, sku } = rows[at]
      return isGone(at) ? { id, sku, isRefused: true } : []
    })
  }
}

function updateGoods(row: CartGoods, { sku: { price, stock }, isRefused }: Priced) {
  if (Number(price) !== Number(row.sku.price)) row.before ??= row.sku.price
  if (Number(price) === Number(row.before)) row.before = undefined
  row.sku = { ...row.sku, price, stock: stock ?? row.sku.stock }
  row.isRefused = isRefused
  // Sold-out goods keep their number, for when they are back in stock.
  if (isSoldOut(row)) return void (row.checked &&= operate.value)
  const { number, wanted = number } = row
  setNumber(row, number)
  row.wanted = row.number < wanted && stockOf(row.sku) < wanted ? wanted : undefined
}
