import { computed, reactive, ref, watch } from 'vue'
import { readStorage, storageInfo, writeStorage } from '@/platform/storage'
import { shop } from '../api/shop'
import { bcadd, bcmul } from '../decimal'
import { inBackground, Refusal } from '../failures'
import { take, takeList } from '../records'
import { session } from '../session'
import { toggleTo } from '../turn'
import { statistics } from './statistics'

/** 1: by courier, 2: fetched from the shop. */
export type DeliveryMethod = 1 | 2

/** A choice of options as it is sold. */
export interface Sku {
  /** Goods without options have none. */
  id?: number
  price: number | string
  stock?: number | string | null
  /** The chosen options. */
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
  /** What it cost when it was put there, where that has changed. */
  before?: number | string
  /** How many were wanted, where fewer are left. */
  wanted?: number
  /** The shop refuses it for now; what is in stock says nothing about that. */
  isRefused?: boolean
}

export interface CartShop {
  shop_id: number
  shop_name: string
  check: boolean
  /** Goods are ordered from one shop at a time, or from all: here none can be ticked now. */
  locked: boolean
  products: CartGoods[]
}

/** What an order is made from. */
export type Ordered = Pick<CartGoods, 'goods_id' | 'number' | 'sku_id' | 'delivery_method'>

const blankGoods = {
  ...{ shop_id: 0, shop_name: '', goods_id: 0, title: '', image: '', number: 1, sum: 0, checked: false },
  sku: { price: 0, difference: [''] },
}

const goods = ref<CartGoods[]>([])
const operate = ref(false)

const CARTS = 'fenwshop:cart:'
const keyOf = (user?: number) => CARTS + user
/** No server has them: they outlive a cleared cache, but not a sign-out. */
export const cartKeys = () => storageInfo().keys.filter(key => key.startsWith(CARTS))

/** A line that is none would keep the cart from opening, and so from being tidied up. */
function readGoods(row: unknown): CartGoods[] {
  try {
    const read: CartGoods = take(row, blankGoods)
    return read.goods_id ? [read] : []
  } catch {
    return []
  }
}

function kept() {
  const { id } = session.vuex_user
  const rows = id ? readStorage<unknown[]>(keyOf(id)) : undefined
  return Array.isArray(rows) ? rows.flatMap(readGoods) : []
}

watch(
  () => session.vuex_user.id,
  () => (goods.value = kept()),
  { immediate: true, flush: 'sync' },
)

/** Another tab may have written meanwhile. For guests nothing is kept. */
const readAgain = () => session.vuex_user.id && (goods.value = kept())

function change(update: () => void) {
  readAgain()
  update()
  if (session.vuex_user.id) writeStorage(keyOf(session.vuex_user.id), goods.value)
}

const nameOf = ({ goods_id, number, sku_id, delivery_method }: CartGoods): Ordered => ({
  goods_id,
  number,
  sku_id,
  delivery_method,
})

const isSame = (one: Ordered, other: Ordered) =>
  Number(one.goods_id) === Number(other.goods_id) &&
  Number(one.sku_id ?? 0) === Number(other.sku_id ?? 0) &&
  (one.delivery_method ?? 1) === (other.delivery_method ?? 1)

/** How many there are: any number where the shop doesn't say. */
export const stockOf = ({ stock }: Sku) => (stock == null || stock === '' ? Infinity : Number(stock))

export const isSoldOut = ({ sku, isRefused }: CartGoods) => !!isRefused || stockOf(sku) <= 0

/** What is sold out can't be ordered, but it can be tidied away. */
export const mayTick = (row: CartGoods) => operate.value || !isSoldOut(row)

const isTicked = (row: CartGoods) => row.checked && mayTick(row)
const ticked = computed(() => goods.value.filter(isTicked))

const list = computed(() => {
  const ids = [...new Set(goods.value.map(({ shop_id }) => shop_id))]
  const shops = ids.map(id => goods.value.filter(({ shop_id }) => shop_id === id))
  // Its latest goods know what a shop is called by now.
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
  change(() => {
    const own = goods.value.find(other => isSame(row, other))
    if (!own) return
    own.wanted = undefined
    setNumber(own, own.number + more)
  })

const tick = (rows: CartGoods[], checked: boolean) =>
  change(() => {
    for (const row of goods.value) if (rows.some(other => isSame(row, other))) row.checked = checked && mayTick(row)
  })

const remove = (rows: Ordered[]) =>
  change(() => (goods.value = goods.value.filter(row => !rows.some(other => isSame(row, other)))))

/** What the user put aside in the shop. It lives on the phone, apart for each user. */
export const cart = reactive({
  list,
  /** How many are ticked. */
  allnum: computed(() => ticked.value.length),
  allsum: computed(() => ticked.value.reduce<number>((sum, row) => bcadd(sum, row.sum), 0)),
  cartnum: computed(() => goods.value.length),
  /** All are ticked. */
  status: computed(() => ticked.value.length > 0 && goods.value.every(row => row.checked || !mayTick(row))),
  /** It is being tidied up. */
  operate,

  /** The same thing, fetched in the same way, is one line. */
  add: (given: Omit<CartGoods, 'checked' | 'sum'>) =>
    change(() => {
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
  settlement: () => ticked.value.map(nameOf),
  /** Removes what was ordered, or whatever is ticked. */
  del: (rows: Ordered[] = ticked.value) => remove(rows),
  empty: () => remove(goods.value),

  /** The ticked goods become favourites and leave the cart. */
  async move() {
    let refusal: Refusal | undefined
    for (const row of ticked.value) {
      try {
        await toggleTo(true, () => shop.favourite({ id: row.goods_id }))
        remove([row])
      } catch (error) {
        // One that the shop no longer has stands in nobody's way.
        if (!(error instanceof Refusal)) throw error
        refusal = error
      }
    }
    statistics.get()
    if (refusal) throw refusal
  },

  /** Asks what the goods cost by now, and how many there are. */
  renew() {
    readAgain()
    if (!goods.value.length) return
    inBackground(async () => {
      const priced = await pricesOf(goods.value)
      change(() => {
        for (const row of goods.value) {
          const now = priced.find(
            ({ id, sku }) =>
              Number(id) === Number(row.goods_id) && (!row.sku_id || Number(sku.id) === Number(row.sku_id)),
          )
          if (now) takeOver(row, now)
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
    data: rows.map(nameOf),
  })
  const lists = reply?.orderData?.lists
  if (!Array.isArray(lists)) return []
  const shops = takeList(lists, { products: [{ id: 0, sku: { price: '', difference: [] } }] })
  return shops.flatMap(({ products }) => products).filter(({ sku }) => sku.price !== '')
}

/** One that is sold no longer makes the servers refuse them all. Asked for alone, it is the one that is refused. */
async function pricesOf(rows: CartGoods[]) {
  try {
    return await askPrices(rows)
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    const answers = await Promise.allSettled(rows.map(row => askPrices([row])))
    const isGone = (at: number) => answers[at].status === 'rejected' && answers[at].reason instanceof Refusal
    // When all are refused, that says nothing about any.
    if (rows.every((_, at) => isGone(at))) throw error
    return answers.flatMap((answer, at) => {
      if (answer.status === 'fulfilled') return answer.value
      const { goods_id: id, sku } = rows[at]
      return isGone(at) ? { id, sku, isRefused: true } : []
    })
  }
}

function takeOver(row: CartGoods, { sku: { price, stock }, isRefused }: Priced) {
  if (Number(price) !== Number(row.sku.price)) row.before ??= row.sku.price
  if (Number(price) === Number(row.before)) row.before = undefined
  row.sku = { ...row.sku, price, stock: stock ?? row.sku.stock }
  row.isRefused = isRefused
  // Once it is back, people want as many as before.
  if (isSoldOut(row)) return void (row.checked &&= operate.value)
  const { number, wanted = number } = row
  setNumber(row, number)
  row.wanted = row.number < wanted && stockOf(row.sku) < wanted ? wanted : undefined
}
