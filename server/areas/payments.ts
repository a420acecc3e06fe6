import { endpoints, open } from '../frame'

export default endpoints({
  'POST /pay/done': open(({ world, fields: { order = '' } }) => void world.payments.add(order)),
})
