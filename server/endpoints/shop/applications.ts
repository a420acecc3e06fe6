import { endpoints } from '../../api'
import { shopApplicationOf, applyForShop, type ShopApplication } from '../../data/shop/applications'

const recordOf = ({ person, ...application }: ShopApplication) => application

export default endpoints({
  'GET /api/fenwshop/shop/apply': ({ user }) => {
    const application = shopApplicationOf(user.id)
    return application ? recordOf(application) : null
  },
  'POST /api/fenwshop/shop/apply': ({ user, fields }) => {
    const { state, name = '', number = '', image = '', trademark = '', wechat = '', mobile = '' } = fields
    return recordOf(
      applyForShop(user.id, { state: Number(state) || 0, name, number, image, trademark, wechat, mobile }),
    )
  },
})
