import { adverts } from './adverts'
import { articles } from './articles'
import { cheapest, goods, goodsOf } from './goods'

/** A part of a page that the shop's staff put together. */
export interface Block {
  name: string
  type: string
  params: Record<string, string>
  style: Record<string, string>
  data: Record<string, unknown>[]
}

export interface ShopPage {
  id: number
  page: { params: Record<string, string>; style: Record<string, string> }
  item: Block[]
}

const block = (type: string, name: string, data: Block['data'] = [], params: Block['params'] = {}): Block => ({
  name,
  type,
  params,
  style: {},
  data,
})
const picture = (name: string, link: object = {}) => ({ image: `/uploads/${name}.png`, ...link })
const goodsLinks = (...ids: number[]) => ids.map(id => ({ goodsLink: id }))

/** Goods for the banner at the top of the page, with their price. */
const bannerGoods = (id: number, ware: string) => {
  const item = goodsOf(id)
  const { price, was } = cheapest(item)
  return { ...picture(`ware-${ware}-bare`), title: item.title, price, market_price: was, goodsLink: id }
}
/** Goods whose price is valid only until the end of the day. */
const todaysGoods = (id: number) => {
  const item = goodsOf(id)
  return { ...picture(`${item.photos[0]}-wide`), title: item.title, price: cheapest(item).price, goodsLink: id }
}

const settings = (title: string, background = '#f3f6fb') => ({
  params: { navigationBarTitleText: title, share_title: title },
  style: {
    navigationBarTextStyle: '#ffffff',
    navigationBarBackgroundColor: '#165fe8',
    navigationBackgroundImage: '',
    pageBackgroundColor: background,
    pageBackgroundImage: '',
  },
})

/** The shop's front page, with every kind of block there is, and one that this app doesn't know. */
export const frontPage: ShopPage = {
  id: 1,
  page: settings('体育商城'),
  item: [
    block('banner', '今日主推', [
      bannerGoods(1, 'shoe-coral'),
      bannerGoods(13, 'pack-violet'),
      bannerGoods(20, 'ball-sun'),
    ]),
    block('menu', '类目', [{}, {}, {}, {}, {}], {
      menuHeightWidth: '112rpx',
      menuMarginTop: '16rpx',
      menuMarginBottom: '12rpx',
      menuTextSize: '28rpx',
    }),
    block('goods', '热门', goodsLinks(4, 8, 20, 13, 9, 6)),
    block('headlines', '今日头条'),
    block('notice', '公告', [
      { title: '元旦当天快递不上门，订单顺延一天', articleLink: 202 },
      { title: '冬季跑步装备上新，天亮前出门也不冷', articleLink: 201 },
    ]),
    block('advertBanner', '活动'),
    block('categoryTitle', '限时好价', [{ title: '限时好价' }]),
    block('seckill', '今天的价格', [todaysGoods(10), todaysGoods(12), todaysGoods(22), todaysGoods(2)]),
    block('bargain', '一起买更便宜', [todaysGoods(17), todaysGoods(7)]),
    block('division', '分割线'),
    block(
      'classify',
      '逛逛',
      [11, 21, 31, 42, 51, 52].map(id => ({ categoryLink: id })),
      { colStyle: '3' },
    ),
    block('activity', '冬天动起来', [
      { title: '领券中心', description: '满减、折扣、包邮', ware: 'towel-sun', link: '/pages/user/coupon/list' },
      { title: '社区种草', description: '店家在发什么', ware: 'cap-blue', link: '/pages/tabBar/find/find' },
      { title: '上山装备', description: '背包水壶一次配齐', ware: 'pack-mint', pageLink: 2 },
      { title: '桥头老店', description: '能试跑的跑鞋店', ware: 'shoe-blue', shopLink: 1 },
    ]),
    block('article', '跑者说', [{ articleLink: 302 }, { articleLink: 304 }]),
    block('video', '怎么挑跑鞋', [{ video: '/uploads/run.mp4', image: '/uploads/track-dawn-jog-man-wide-3.png' }]),
    block('image', '门店', [picture('road-dusk-walk-mu-wide-8', { shopLink: 1 })]),
    block('advertImage', '更多活动'),
    block('search', '搜一搜'),
    block('lottery', '抽奖'),
    block('empty', '留白', [], { height: '24rpx' }),
    block('likes', '猜你喜欢'),
  ],
}

export const shopPages: ShopPage[] = [
  frontPage,
  {
    id: 2,
    page: settings('去栖云山走走'),
    item: [
      block('image', '山', [picture('hills-spring-walk-ye-wide-6')]),
      block('categoryTitle', '背上就走', [{ title: '背上就走' }]),
      block('goods', '背包、水壶和跑鞋', goodsLinks(13, 14, 15, 16, 17, 18)),
      block('search', '搜一搜'),
    ],
  },
]

/** A shop's own front page, with its best-selling goods. */
export const pageOfShop = (id: number, name: string, bio: string): ShopPage => {
  const own = goods.filter(({ shop }) => shop.id === id).toSorted((a, b) => b.sold - a.sold)
  return {
    id: 100 + id,
    page: settings(name),
    item: [
      block('notice', '店主说', [{ title: bio }]),
      block('categoryTitle', '店主推荐', [{ title: '店主推荐' }]),
      block('goods', '店主推荐', goodsLinks(...own.slice(0, 6).map(({ id }) => id))),
    ],
  }
}

export const headlines = articles.filter(({ type }) => type === 'new').slice(0, 5)
export const pageAdverts = adverts.map(({ id, photo, title }) => ({ id, title, media: `/uploads/${photo}.png` }))
