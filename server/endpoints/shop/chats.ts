import { endpoints, paged, photoUrl, refuse } from '../../api'
import type { ChatMessage } from '../../sockets/chat-frames'
import { personOf } from '../../data/people/people'
import { cheapest, goods } from '../../data/shop/goods'
import { marksOf } from '../../data/shop/marks'
import { purchasesOf } from '../../data/shop/purchases'
import { chatPartnersOf, markShopChatRead, shopChat, unreadCountIn } from '../../data/shop/shop-chats'
import { shopOf, shops } from '../../data/shop/shops'
import { orderRecord } from './orders'

/** In a shopkeeper's list of chats, the id of a customer is their user id plus this. No shop has an id as high. */
const PERSON_ID_OFFSET = 100_000

function sideOf(user: number) {
  const shop = shops.find(({ staff }) => staff === user)
  if (shop) return { id: shop.id, user_id: user, name: shop.name, avatar: photoUrl(shop.photo) }
  const { nickname: name, avatar } = personOf(user) ?? refuse('用户不存在')
  return { id: PERSON_ID_OFFSET + user, user_id: user, name, avatar, isShop: false }
}

const KINDS: Partial<Record<string, string>> = { img: '[图片]', voice: '[语音]', goods: '[商品]', order: '[订单]' }

/** The last message of a chat in one line, as markup. */
function preview({ message }: ChatMessage) {
  const { text = '' } = (message?.content ?? {}) as { text?: unknown }
  return KINDS[message?.type ?? ''] ?? String(text).replace(/[&<>]/g, sign => `&#${sign.charCodeAt(0)};`)
}

export default endpoints({
  'POST /api/fenwshop/shop/shop': ({ user, fields }) => {
    const id = Number(fields.id)
    const { name, ...other } = sideOf(id > PERSON_ID_OFFSET ? id - PERSON_ID_OFFSET : shopOf(id).staff)
    // With type `chat`, the app says that the user is reading the chat.
    if (fields.type === 'chat') markShopChatRead(user.id, other.user_id)
    return { ...other, shopname: name, isOnline: 1 }
  },
  'POST /api/fenwshop/chat/history': ({ user, fields }) =>
    paged(
      shopChat(user.id, Number(fields.to_id))
        .map(message => ({ ...message, updatetime: message.createtime }))
        .reverse(),
      fields,
    ),
  'POST /api/fenwshop/product/getBrowsingToShop': ({ user, fields }) =>
    marksOf(user.id, 'seen').flatMap(({ id }) => {
      const seen = goods.find(row => row.id === id && row.shop.id === Number(fields.shop_id))
      if (!seen) return []
      const { title, photos } = seen
      return { goods_id: id, goods: { id, title, image: photoUrl(photos[0]!), price: cheapest(seen).price } }
    }),
  'POST /api/fenwshop/order/getOrderListToShop': ({ user, fields }) =>
    purchasesOf(user.id)
      .filter(({ shop }) => shop.id === Number(fields.shop_id))
      .map(orderRecord),
  'GET /api/fenwshop/chat/list': ({ user }) =>
    chatPartnersOf(user.id)
      .filter(personOf)
      .map(other => {
        const last = shopChat(user.id, other).at(-1)!
        const count = unreadCountIn(user.id, other)
        return { ...sideOf(other), content: preview(last), count, createtime: last.createtime }
      }),
})
