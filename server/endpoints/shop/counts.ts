import { endpoints } from '../../api'
import { usableBy } from '../../data/shop/coupons'
import { marksOf } from '../../data/shop/marks'
import { unreadNoticeCount } from '../../data/shop/notices'
import { purchasesOf, purchaseStateOf, type PurchaseState } from '../../data/shop/purchases'
import { isUnderWay, refundsOf } from '../../data/shop/refunds'
import { accountsOf } from '../../data/shop/wallet'

import { chatPartnersOf, unreadCountIn } from '../../data/shop/shop-chats'

export default endpoints({
  'POST /api/fenwshop/user/refresh': ({ user }) => {
    const states = purchasesOf(user.id).map(purchaseStateOf)
    const count = (wanted: PurchaseState) => states.filter(state => state === wanted).length
    return {
      order: {
        pay: count('unpaid'),
        delive: count('paid'),
        receiving: count('sent'),
        evaluate: count('received'),
        customer: refundsOf(user.id).filter(isUnderWay).length,
      },
      dynamic: {
        coupon: usableBy(user.id).length,
        concern: marksOf(user.id, 'shop').length,
        collection: marksOf(user.id, 'favourite').length,
        footprint: marksOf(user.id, 'seen').length,
        accountbank: accountsOf(user.id).length,
      },
      notice: {
        notice: unreadNoticeCount(user.id, 'notice'),
        order: unreadNoticeCount(user.id, 'order'),
        chat: chatPartnersOf(user.id).reduce((sum, other) => sum + unreadCountIn(user.id, other), 0),
      },
    }
  },
})
