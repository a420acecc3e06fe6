import { endpoints, listOf, open, paged, photoUrl, recordOf, refuse, type Fields } from '../../api'
import { unixSeconds } from '../../data/dates'
import { personOf } from '../../data/people/people'
import { brands, isWithin } from '../../data/shop/categories'
import { coupons, heldBy } from '../../data/shop/coupons'
import { cheapest, goods, goodsOf, type Goods } from '../../data/shop/goods'
import { countMarks, isMarked, mark, toggleMark } from '../../data/shop/marks'
import { isVerdict, reviewsOf, TOPICS, VERDICTS, type Review } from '../../data/shop/reviews'
import type { Shop } from '../../data/shop/shops'
import { couponsFor, heldCouponRow, offerRow } from './coupons'

export const goodsRow = (item: Goods) => {
  const { id, shop, title, about, photos, sold } = item
  const { price, was } = cheapest(item)
  return {
    id,
    shop_id: shop.id,
    title,
    description: about,
    image: photoUrl(`${photos[0]}-wide`),
    price: price.toFixed(2),
    market_price: was.toFixed(2),
    sales: sold,
    stock: item.skus.reduce((sum, { stock }) => sum + stock, 0),
  }
}

export const shopRow = ({ id, name, photo: avatar, place, isOwn, followers, scores }: Shop) => ({
  id,
  shopname: name,
  avatar: photoUrl(avatar),
  city: Object.values(place).join('/'),
  isself: isOwn ? 1 : 0,
  like: followers + countMarks('shop', id),
  score_describe: scores.goods,
  score_service: scores.service,
  score_logistics: scores.parcels,
})

const SERVICES = [
  { id: 1, name: '七天无理由', description: '签收后七天内，没有穿出门的商品可以退。' },
  { id: 2, name: '正品保证', description: '每件商品都由品牌直接供货，假一赔十。' },
  { id: 3, name: '运费险', description: '退货的运费由保险来付。' },
  { id: 4, name: '极速退款', description: '寄回的包裹一有物流信息，就先退款。' },
]

const reviewRow = ({ id, person, stars, text, photos, options, time }: Review) => {
  const { avatar = '', nickname = '' } = personOf(person) ?? {}
  return {
    id,
    user: { avatar, nickname },
    score: stars,
    content: text,
    suk: options.join(' '),
    images: photos.map(photoUrl),
    createtime: unixSeconds(time),
  }
}

function reviewCounts(reviews: Review[]) {
  const count = (verdict: keyof typeof VERDICTS) => reviews.filter(review => isVerdict(review, verdict)).length
  const figure = reviews.filter(({ photos }) => photos.length).length
  return { good: count('good'), pertinent: count('pertinent'), poor: count('poor'), figure }
}

function isTagged(review: Review, tag: string) {
  if (!tag) return true
  if (tag === 'figure') return review.photos.length > 0
  return tag in VERDICTS ? isVerdict(review, tag as keyof typeof VERDICTS) : review.text.includes(tag)
}

const contentOf = ({ about, photos, title }: Goods) =>
  [about && `<p>${about}</p>`, ...photos.map(name => `<img src="${photoUrl(name)}" alt="${title}">`)].join('') +
  '<p>拍下后 24 小时内发出。尺码拿不准可以先问客服。</p>'

const goodsPage = (item: Goods, user?: number) => {
  const reviews = reviewsOf({ goods: item })
  const { good, pertinent, poor, figure } = reviewCounts(reviews)
  return {
    ...goodsRow(item),
    shop_category_id: item.shelf,
    images: item.photos.map(photoUrl),
    freight: { name: item.shop.freight.name, price: item.shop.freight.yuan.toFixed(2), isdelivery: 0 },
    follow: isMarked(user, 'favourite', item.id),
    sku: item.skus.map(({ id, price, was, stock, options }) => ({
      id,
      price: price.toFixed(2),
      market_price: was.toFixed(2),
      stock,
      difference: options,
    })),
    spu: item.groups.map(({ name, options }, at) => ({ id: at + 1, name, item: options.map(name => ({ name })) })),
    coupon: couponsFor(user, item.shop.id, cheapest(item).price),
    comment: reviews.length,
    praise: good,
    moderate: pertinent,
    negative: poor,
    comment_list: {
      data: reviews.slice(0, 2).map(reviewRow),
      figure,
      tag: Object.fromEntries(
        TOPICS.map(topic => [topic, reviews.filter(({ text }) => text.includes(topic)).length] as const).filter(
          ([, count]) => count,
        ),
      ),
    },
    brand: { name: brands.find(({ id }) => id === item.brand)?.name },
    category_attribute: item.facts,
    shop: { ...shopRow(item.shop), service_ids: SERVICES },
    shop_recommend: goods
      .filter(other => other.shop === item.shop && other !== item)
      .slice(0, 6)
      .map(goodsRow),
    delivery_method: item.deliveryMethods.map(method => (method === 'courier' ? 1 : 2)),
    content: contentOf(item),
  }
}

const SORTS: Partial<Record<string, (item: Goods) => number>> = {
  sales: ({ sold }) => sold,
  createtime: ({ since }) => since.getTime(),
  price: item => cheapest(item).price,
}

/** Splits "%上衣%,%棉%" into 上衣 and 棉. */
const likeWords = (text: string) => text.split(',').map(word => word.replaceAll('%', ''))

const FILTERS: Partial<Record<string, (item: Goods, value: string) => boolean>> = {
  category_id: ({ category }, value) => listOf(value).some(wanted => isWithin(category, wanted)),
  shop_id: ({ shop }, value) => listOf(value).includes(String(shop.id)),
  shop_category_id: ({ shelf }, value) => isWithin(shelf, value),
  brand_id: ({ brand }, value) => brand === Number(value),
  price: (item, value) => {
    const [low = 0, high = Infinity] = value.split(',').map(Number)
    return cheapest(item).price >= low && cheapest(item).price <= high
  },
  'shop.city': ({ shop }, value) => Object.values(shop.place).join('/').includes(likeWords(value)[0]!),
  category_attribute: ({ facts }, value) => likeWords(value).every(word => Object.values(facts).includes(word)),
}

const isFound = ({ title, shop, facts, about }: Goods, search = '') =>
  search
    .split(/\s+/)
    .every(word => [title, shop.name, about, ...Object.values(facts)].some(text => text.includes(word)))

function listed({ search, sort = '', order, filter }: Fields) {
  const filters = Object.entries(recordOf(filter))
  const found = goods.filter(
    item => isFound(item, search) && filters.every(([name, value]) => FILTERS[name]?.(item, value!) ?? true),
  )
  const by = SORTS[sort]
  const sorted = by ? found.toSorted((a, b) => by(a) - by(b)) : found
  return order === 'desc' && by ? sorted.reverse() : sorted
}

/** The attributes of the found goods, each with all values that occur. */
function attributesOf(found: Goods[]) {
  const names = [...new Set(found.flatMap(({ facts }) => Object.keys(facts)))]
  return names.map(name => ({
    name,
    value: [...new Set(found.flatMap(({ facts }) => facts[name] ?? []))].map(name => ({ name })),
  }))
}

/** Recommended goods, in an order that depends on the page that asks. */
const liked = (pages = '') =>
  goods.toSorted((a, b) => ((a.id * 7 + pages.length) % 23) - ((b.id * 7 + pages.length) % 23))

export default endpoints({
  'GET /api/fenwshop/coupon/apply': ({ user, fields }) => {
    const id = Number(fields.id)
    const held = heldBy(user.id).find(held => held.id === id)
    const coupon = held?.coupon ?? coupons.find(coupon => coupon.id === id) ?? refuse('优惠券不存在')
    const good = goods.filter(({ shop }) => shop === coupon.shop)
    return { coupon: held ? heldCouponRow(held) : offerRow(coupon, user.id), goods: paged(good.map(goodsRow), fields) }
  },
  'GET /api/fenwshop/product/goods': open(({ fields, user }) => {
    const item = goodsOf(fields.id)
    if (user) mark(user.id, 'seen', item.id)
    return goodsPage(item, user?.id)
  }),
  'GET /api/fenwshop/product/lists': open(({ fields }) => paged(listed(fields).map(goodsRow), fields)),
  'GET /api/fenwshop/product/drawer': open(({ fields: { search, category_id } }) => {
    const found = listed({ search, filter: category_id && JSON.stringify({ category_id }) })
    return {
      brand: brands.filter(({ id }) => found.some(({ brand }) => brand === id)),
      attribute: attributesOf(found),
    }
  }),
  // The shop's front page sends "index" as the page, and gets ten goods at once.
  'GET /api/fenwshop/product/likes': open(({ fields }) =>
    fields.page === 'index' ? liked().slice(0, 10).map(goodsRow) : paged(liked(fields.pages).map(goodsRow), fields),
  ),
  'POST /api/fenwshop/product/follow': ({ user, fields }) => {
    const id = Number(fields.id)
    // Goods that are no longer sold can still be removed from the favourites.
    return toggleMark(user.id, 'favourite', isMarked(user.id, 'favourite', id) ? id : goodsOf(id).id)
  },
  'GET /api/fenwshop/product/comment': open(({ fields }) => {
    const reviews = reviewsOf({ goods: goodsOf(fields.id) })
    const counts = reviewCounts(reviews)
    const rate = reviews.length ? Math.floor((counts.good / reviews.length) * 100) : 0
    const shown = reviews.filter(review => isTagged(review, fields.tag ?? ''))
    return { comment: paged(shown.map(reviewRow), fields), statistics: { rate, total: reviews.length, ...counts } }
  }),
})
