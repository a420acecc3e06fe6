import { endpoints, recordOf } from '../../api'
import { askSupport, startSupportChat } from '../../data/shop/support'

export default endpoints({
  'POST /api/fenwshop/chat/hello': ({ user }) => startSupportChat(user.id),
  'POST /api/fenwshop/chat/service': ({ user, fields }) => {
    const { type, content } = recordOf(fields.message)
    askSupport(user.id, Number(fields.id), { type, content: recordOf(content) })
  },
})
