import { endpoints, paged } from '../../api'
import { noticeRow, noticesFor, markNoticesRead } from '../../data/shop/notices'

export default endpoints({
  'GET /api/fenwshop/notice/getNoticeList': ({ user, fields }) => {
    const kind = fields.type === 'order' ? 'order' : 'notice'
    markNoticesRead(user.id, kind)
    return paged(noticesFor(user.id, kind).map(noticeRow), fields)
  },
})
