import { inDays, unixSeconds } from '../dates'
import { heldBy } from './coupons'
import { purchasesOf } from './purchases'
import { refundsOf, type RefundState } from './refunds'

/** Kinds of notices from the shop: `order` is about parcels and refunds, `notice` about coupons and new goods. */
export type NoticeKind = 'order' | 'notice'

interface Notice {
  time: Date
  title: string
  /** Name of the photo. */
  photo: string
  content: string
  /** Name of the sender. */
  from: string
  /** The page with more information. */
  url: string
}

const REFUND_TITLES: Partial<Record<RefundState, string>> = {
  agreed: '店铺同意了退款，请寄回商品',
  refused: '店铺没有同意退款',
  done: '退款已原路退回',
}

const orderNoticesOf = (person: number): Notice[] => [
  ...purchasesOf(person).flatMap(({ order, shop, lines, parcel }) => {
    const [line] = lines
    const about = { photo: line!.goods.photos[0]!, from: shop.name, url: `/pages/user/order/logistics?id=${order.id}` }
    return (parcel?.stops ?? []).map(({ time, state, text }) => ({
      ...about,
      time,
      title: state === '揽收' ? '订单已发货' : `快件${state}`,
      content: `${line!.goods.title}：${text}`,
    }))
  }),
  ...refundsOf(person).flatMap(({ id, purchase, line, state, times }) => {
    const title = REFUND_TITLES[state]
    const time = times[state]
    if (!title || !time) return []
    const { goods } = line
    const url = `/pages/user/refund/details?id=${id}`
    return { time, title, photo: goods.photos[0]!, content: goods.title, from: purchase.shop.name, url }
  }),
]

const otherNoticesOf = (person: number): Notice[] => [
  ...heldBy(person).map(({ coupon, received }) => ({
    time: received,
    title: '一张优惠券已到账',
    photo: 'goods-ticket-coral',
    content: coupon.name,
    from: coupon.shop.name,
    url: '/pages/user/coupon/mycard',
  })),
  {
    time: inDays(-1, '10:00'),
    title: '新品上架',
    photo: 'ware-watch-blue',
    content: '心率运动手表：抬腕看配速，续航十四天。',
    from: '鸢江体育用品',
    url: '/pages/product/goods?id=11',
  },
]

const noticesByKind = { order: orderNoticesOf, notice: otherNoticesOf }

/** A person's notices of one kind, the newest first. */
export const noticesFor = (person: number, kind: NoticeKind) =>
  noticesByKind[kind](person)
    .filter(({ time }) => time <= new Date())
    .sort((a, b) => b.time.getTime() - a.time.getTime())

/** By person and kind: when the person last read these notices. */
const lastReadAt = new Map<string, Date>()

export const markNoticesRead = (person: number, kind: NoticeKind) =>
  void lastReadAt.set(`${person} ${kind}`, new Date())

export const unreadNoticeCount = (person: number, kind: NoticeKind) =>
  noticesFor(person, kind).filter(({ time }) => time > (lastReadAt.get(`${person} ${kind}`) ?? inDays(-2))).length

export const noticeRow = ({ time, title, photo, content, from, url }: Notice, at: number) => ({
  id: unixSeconds(time) * 10 + (at % 10),
  createtime: unixSeconds(time),
  title,
  image: `/uploads/${photo}.png`,
  content,
  come: from,
  url,
})
