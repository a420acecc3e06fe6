import { endpoints, recordOf } from '../../frame'
import { ask, greet } from '../../world/shop/desk'

export default endpoints({
  'POST /api/fenwshop/chat/hello': ({ user }) => greet(user.id),
  'POST /api/fenwshop/chat/service': ({ user, fields }) => {
    const { type, content } = recordOf(fields.message)
    ask(user.id, Number(fields.id), { type, content: recordOf(content) })
  },
})
