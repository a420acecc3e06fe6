import { agreements, news, paragraphs } from '../content'
import { dateText, inDays } from '../dates'

/** What the shop gives people to read: its news, help, notices to all, and the texts that they agree to. */
interface Article {
  id: number
  type: 'new' | 'help' | 'sys' | 'terms'
  title: string
  /** A line about the article, for lists. */
  description: string
  photos: string[]
  content: string
  created: Date
  views: number
  flag: '' | 'hot' | 'index' | 'recommend'
}

const article = (part: Pick<Article, 'id' | 'type' | 'title' | 'content'> & Partial<Article>): Article => ({
  description: '',
  photos: [],
  created: inDays(-(part.id % 100) * 3, '10:00'),
  views: 120 + ((part.id * 377) % 4000),
  flag: '',
  ...part,
})

const HELP_TEXTS: [title: string, ...lines: string[]][] = [
  ['什么时候发货？', '有现货的商品，当天 16:00 前付款当天寄出，之后付款次日寄出。'],
  ['怎么退货？', '签收后七天内，没有穿出门、吊牌还在的商品都可以退。在订单里点“申请售后”，店铺同意后按地址寄回。'],
  ['退款多久到账？', '店铺收到退货后原路退回，一般一到三个工作日。'],
  ['鞋码怎么选？', '跑鞋建议比平时大半码，脚尖前留一指宽。拿不准可以先问店铺客服。'],
  ['优惠券为什么用不了？', '请看券上的最低金额、可用店铺和有效期。每个店铺的订单只能用一张。'],
  ['可以到店自提吗？', '商品页写着“门店自提”的都可以。付款后带上提货码，一周内到店取走即可。'],
]
const NOTICE_TEXTS: [title: string, description: string, photo: string][] = [
  ['冬季跑步装备上新', '保暖不厚重，天亮前出门也不冷。', 'river-dawn-jog-zhe-wide-2'],
  ['元旦假期发货安排', '1 月 1 日停发一天，2 日起按顺序寄出。', 'road-day-walk-gu-wide-3'],
]

export const articles: Article[] = [
  ...HELP_TEXTS.map(([title, ...lines], at) =>
    article({ id: 101 + at, type: 'help', title, content: paragraphs(...lines) }),
  ),
  ...NOTICE_TEXTS.map(([title, description, photo], at) =>
    article({ id: 201 + at, type: 'sys', title, description, photos: [photo], content: paragraphs(description) }),
  ),
  ...news.map(({ id, title, photo, time, content }, at) =>
    article({
      id: 300 + id,
      type: 'new',
      title,
      content,
      created: time,
      photos: at ? [photo] : [photo, ...news.slice(1).map(other => other.photo)],
      flag: (['hot', 'index', 'recommend'] as const)[at] ?? '',
    }),
  ),
  ...[8, 9].map(id => article({ id, type: 'terms', ...agreements[id]! })),
]

const FLAG_NAMES = { hot: '热门', index: '首页', recommend: '推荐', '': '' }

export const articleRow = ({ id, title, description, photos, created, views, flag }: Article) => ({
  id,
  title,
  description,
  image: photos[0] ? `/uploads/${photos[0]}.png` : '',
  images: photos.map(name => `/uploads/${name}.png`),
  createtime_text: dateText(created),
  views,
  flag,
  flag_text: FLAG_NAMES[flag],
})
