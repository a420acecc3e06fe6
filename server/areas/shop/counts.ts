import { endpoints } from '../../frame'
import { couponStateOf, heldBy } from '../../world/shop/coupons'
import { marksOf } from '../../world/shop/marks'
import { purchasesOf, stepOf, type Step } from '../../world/shop/purchases'
import { isUnderWay, refundsOf } from '../../world/shop/refunds'
import { accountsOf } from '../../world/shop/wallet'

export default endpoints({
  'POST /api/fenwshop/user/refresh': ({ user }) => {
    const steps = purchasesOf(user.id).map(stepOf)
    const count = (wanted: Step) => steps.filter(step => step === wanted).length
    return {
      order: {
        pay: count('unpaid'),
        delive: count('paid'),
        receiving: count('sent'),
        evaluate: count('received'),
        customer: refundsOf(user.id).filter(isUnderWay).length,
      },
      dynamic: {
        coupon: heldBy(user.id).filter(held => couponStateOf(held) === 'good').length,
        concern: marksOf(user.id, 'shop').length,
        collection: marksOf(user.id, 'favourite').length,
        footprint: marksOf(user.id, 'seen').length,
        accountbank: accountsOf(user.id).length,
      },
      notice: { notice: 0, order: 0, chat: 0 },
    }
  },
})
