import { endpoints, recordOf } from '../../api'
import { ask, greet } from '../../data/shop/desk'

export default endpoints({
  'POST /api/fenwshop/chat/hello': ({ user }) => greet(user.id),
  'POST /api/fenwshop/chat/service': ({ user, fields }) => {
    const { type, content } = recordOf(fields.message)
    ask(user.id, Number(fields.id), { type, content: recordOf(content) })
  },
})
