import { endpoints, open, photo } from '../../frame'
import { categories, type Category } from '../../world/shop/categories'

const categoryOf = ({ id, name, ware, about = '', within }: Category): object => ({
  id,
  name,
  image: photo(`ware-${ware}`),
  description: about,
  childlist: within.map(categoryOf),
})

export default endpoints({
  'GET /api/fenwshop/common/init': open(() => ({
    appStyle: { category_style: 4 },
    modulesData: {
      categoryModules: categories.map(categoryOf),
      searchModules: ['缓震跑鞋', '跳绳', '徒步背包', '篮球'].map(keywords => ({ keywords })),
    },
    adData: { pageAdverts: [], categoryAdverts: {} },
    appConfig: {
      domain: '/#',
      comment_switch: 'Y',
      privacy_protection: 8,
      user_agreement: 9,
      tel_phone: '0470-88602100',
      working_hours: '工作日 09:00 - 18:00',
    },
  })),
})
