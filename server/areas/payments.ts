import { endpoints, open } from '../frame'
import { world } from '../world'

export default endpoints({
  'POST /pay/done': open(({ fields: { order = '' } }) => void world.payments.add(order)),
})
