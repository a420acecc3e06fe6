import { endpoints, paged, photo } from '../../frame'
import { inDays, seconds } from '../../world/dates'
import { shopTalk } from '../../world/shop/shop-talks'
import { shopOf, shops } from '../../world/shop/shops'

export default endpoints({
  'POST /api/fenwshop/shop/shop': ({ fields }) => {
    const { id, staff, name, photo: avatar } = shopOf(fields.id)
    return { id, user_id: staff, shopname: name, avatar: photo(avatar), isOnline: 1 }
  },
  'POST /api/fenwshop/chat/history': ({ user, fields }) =>
    paged(
      shopTalk(user.id, Number(fields.to_id))
        .map(message => ({ ...message, updatetime: message.createtime }))
        .reverse(),
      fields,
    ),
  'GET /api/fenwshop/chat/list': () =>
    shops.map(({ id, staff, name, photo: avatar }) => ({
      id,
      user_id: staff,
      name,
      avatar: photo(avatar),
      content: '有什么可以帮你？',
      count: 0,
      createtime: seconds(inDays(-1, '18:20')),
    })),
})
