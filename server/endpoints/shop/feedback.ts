import { endpoints, listOf, paged } from '../../api'
import { complain, complaints, feedbacks, sendFeedback } from '../../data/shop/feedback'

export default endpoints({
  'POST /api/fenwshop/feedback/add': ({ user, fields }) => {
    const { content = '', images, contact = '', score } = fields
    sendFeedback({ person: user.id, content, contact, images: listOf(images), score: Number(score) || 0 })
  },
  'GET /api/fenwshop/feedback/lists': ({ user, fields }) =>
    paged(
      feedbacks.filter(({ person }) => person === user.id),
      fields,
    ),
  'POST /api/fenwshop/complaint/add': ({ user, fields }) => {
    const { type, content = '', images, reason } = fields
    const about = [fields.complaint_user_id, fields.complaint_goods_id, fields.complaint_shop_id][Number(type)]
    const complaint = { type: Number(type), about: Number(about), reason: Number(reason) }
    complain({ ...complaint, person: user.id, content, images: listOf(images) })
  },
  'GET /api/fenwshop/complaint/lists': ({ user, fields }) =>
    paged(
      complaints.filter(({ person }) => person === user.id),
      fields,
    ),
})
