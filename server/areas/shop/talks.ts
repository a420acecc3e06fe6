import { endpoints, paged, photo, refuse } from '../../frame'
import type { ChatMessage } from '../../sockets/chat-frames'
import { personOf } from '../../world/people/people'
import { cheapest, goods } from '../../world/shop/goods'
import { marksOf } from '../../world/shop/marks'
import { purchasesOf } from '../../world/shop/purchases'
import { readTalk, shopTalk, talkersWith, unreadIn } from '../../world/shop/shop-talks'
import { shopOf, shops } from '../../world/shop/shops'
import { orderRecord } from './orders'

/** Whoever answers for a shop finds the people who ask in the same list, under numbers that no shop has. */
const PEOPLE = 100_000

function sideOf(user: number) {
  const shop = shops.find(({ staff }) => staff === user)
  if (shop) return { id: shop.id, user_id: user, name: shop.name, avatar: photo(shop.photo) }
  const { nickname: name, avatar } = personOf(user) ?? refuse('用户不存在')
  return { id: PEOPLE + user, user_id: user, name, avatar, isShop: false }
}

const KINDS: Partial<Record<string, string>> = { img: '[图片]', voice: '[语音]', goods: '[商品]', order: '[订单]' }

/** The last message of a talk in one line, as markup. */
function preview({ message }: ChatMessage) {
  const { text = '' } = (message?.content ?? {}) as { text?: unknown }
  return KINDS[message?.type ?? ''] ?? String(text).replace(/[&<>]/g, sign => `&#${sign.charCodeAt(0)};`)
}

export default endpoints({
  'POST /api/fenwshop/shop/shop': ({ user, fields }) => {
    const id = Number(fields.id)
    const { name, ...other } = sideOf(id > PEOPLE ? id - PEOPLE : shopOf(id).staff)
    // Nothing else says that somebody reads what was written.
    if (fields.type === 'chat') readTalk(user.id, other.user_id)
    return { ...other, shopname: name, isOnline: 1 }
  },
  'POST /api/fenwshop/chat/history': ({ user, fields }) =>
    paged(
      shopTalk(user.id, Number(fields.to_id))
        .map(message => ({ ...message, updatetime: message.createtime }))
        .reverse(),
      fields,
    ),
  'POST /api/fenwshop/product/getBrowsingToShop': ({ user, fields }) =>
    marksOf(user.id, 'seen').flatMap(({ id }) => {
      const seen = goods.find(row => row.id === id && row.shop.id === Number(fields.shop_id))
      if (!seen) return []
      const { title, photos } = seen
      return { goods_id: id, goods: { id, title, image: photo(photos[0]!), price: cheapest(seen).price } }
    }),
  'POST /api/fenwshop/order/getOrderListToShop': ({ user, fields }) =>
    purchasesOf(user.id)
      .filter(({ shop }) => shop.id === Number(fields.shop_id))
      .map(orderRecord),
  'GET /api/fenwshop/chat/list': ({ user }) =>
    talkersWith(user.id)
      .filter(personOf)
      .map(other => {
        const last = shopTalk(user.id, other).at(-1)!
        const count = unreadIn(user.id, other)
        return { ...sideOf(other), content: preview(last), count, createtime: last.createtime }
      }),
})
