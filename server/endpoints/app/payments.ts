import { endpoints, open } from '../../api'
import { handlePaymentReport } from '../../data/shop/payments'

export default endpoints({
  'POST /pay/done': open(({ fields: { order = '' } }) => handlePaymentReport(order)),
})
