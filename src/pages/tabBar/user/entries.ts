import type { statistics } from '@/core/shop/statistics'

type Counts = typeof statistics.state

const shortCount = (count: number) => (count > 99 ? '99+' : count)

export const totals = ({ dynamic, order }: Counts) => [
  { name: '收藏夹', count: dynamic.collection, to: '/pages/user/collect' },
  { name: '关注店铺', count: dynamic.concern, to: '/pages/user/follow' },
  { name: '足迹', count: dynamic.footprint, to: '/pages/user/footprint' },
  {
    name: '全部订单',
    count: shortCount(order.pay + order.delive + order.receiving + order.evaluate),
    to: '/pages/user/order/order',
  },
]

export const CARDS = [
  { name: '红包卡券', note: '领取优惠券', icon: '/static/shop/user/icon_card_bag.png', to: '/pages/user/coupon/list' },
  {
    name: '我的积分',
    note: '查看积分明细',
    icon: '/static/shop/user/icon_super_vip.png',
    to: '/pages/my/integral/integral',
  },
]

const ORDERS = [
  { name: '待支付', field: 'pay', icon: '/static/shop/user/pay.png', to: '/pages/user/order/order?state=1' },
  { name: '待发货', field: 'delive', icon: '/static/shop/user/delive.png', to: '/pages/user/order/order?state=2' },
  {
    name: '待收货',
    field: 'receiving',
    icon: '/static/shop/user/receiving.png',
    to: '/pages/user/order/order?state=3',
  },
  { name: '待评价', field: 'evaluate', icon: '/static/shop/user/evaluate.png', to: '/pages/user/order/order?state=4' },
  { name: '退货/售后', field: 'customer', icon: '/static/shop/user/customer.png', to: '/pages/user/refund/lists' },
] as const

export const orderTiles = (order: Counts['order']) =>
  ORDERS.map(({ field, ...tile }) => ({ ...tile, count: Math.max(0, order[field]) }))

export const SERVICES = [
  { name: '我的卡券', icon: '/static/images/live/coupons.png', to: '/pages/user/coupon/mycard' },
  { name: '评论', icon: '/static/shop/user/comment.png', to: '/pages/user/comment/comment' },
  { name: '收货地址', icon: '/static/shop/user/address.png', to: '/pages/user/address/address' },
  { name: '积分订单', icon: '/static/images/live/inte.png', to: '/pages/user/order/integralOrder?state=0' },
]
