import { endpoints, open, paged, photo, refuse } from '../../frame'
import { inDays, seconds } from '../../world/dates'
import { goods } from '../../world/shop/goods'
import { shopTalk } from '../../world/shop/shop-talks'
import { shops } from '../../world/shop/shops'

export default endpoints({
  'GET /api/fenwshop/common/init': open(() => ({
    appStyle: { category_style: 1 },
    modulesData: {
      categoryModules: [],
      searchModules: goods.slice(0, 4).map(({ title }) => ({ keywords: title })),
    },
    adData: { pageAdverts: [], categoryAdverts: {} },
    appConfig: {
      domain: '',
      comment_switch: 'Y',
      privacy_protection: 8,
      user_agreement: 9,
      tel_phone: '0470-88602100',
      working_hours: '工作日 09:00 - 18:00',
    },
  })),
  'GET /api/fenwshop/cart/list': () => [],
  'POST /api/fenwshop/user/refresh': () => ({
    order: { pay: 0, delive: 0, receiving: 0, evaluate: 0, customer: 0 },
    dynamic: { coupon: 0, concern: 0, collection: 0, footprint: 0, accountbank: 0 },
    notice: { notice: 0, order: 0, chat: 0 },
  }),
  'POST /api/fenwshop/shop/shop': ({ fields }) => {
    const { id, staff, name } = shops.find(({ id }) => id === Number(fields.id)) ?? refuse('店铺不存在')
    return { id, user_id: staff, shopname: name, avatar: photo('goods-storefront-blue'), isOnline: 1 }
  },
  'POST /api/fenwshop/chat/history': ({ user, fields }) =>
    paged(
      shopTalk(user.id, Number(fields.to_id))
        .map(message => ({ ...message, updatetime: message.createtime }))
        .reverse(),
      fields,
    ),
  'GET /api/fenwshop/chat/list': () =>
    shops.map(({ id, staff, name }) => ({
      id,
      user_id: staff,
      name,
      avatar: photo('goods-storefront-blue'),
      content: '有什么可以帮你？',
      count: 0,
      createtime: seconds(inDays(-1, '18:20')),
    })),
})
