import { endpoints, open } from '../../api'
import { settle } from '../../data/shop/payments'

export default endpoints({
  'POST /pay/done': open(({ fields: { order = '' } }) => settle(order)),
})
