import { endpoints, open } from '../../frame'
import { settle } from '../../world/shop/payments'

export default endpoints({
  'POST /pay/done': open(({ fields: { order = '' } }) => settle(order)),
})
