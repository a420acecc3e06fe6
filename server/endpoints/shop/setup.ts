import { endpoints, listOf, open, photoUrl, recordsOf, refuse } from '../../api'
import { samplePhoneNumber } from '../../data/city'
import { adverts } from '../../data/shop/adverts'
import { articleRow, articles } from '../../data/shop/articles'
import { categories, type Category } from '../../data/shop/categories'
import { goodsOf } from '../../data/shop/goods'
import { frontPage, headlines, pageAdverts, shopPages } from '../../data/shop/pages'
import { goodsRow } from './goods'

const categoryOf = ({ id, name, ware, about = '', within }: Category): object => ({
  id,
  name,
  image: photoUrl(`ware-${ware}`),
  description: about,
  childlist: within.map(categoryOf),
})

const allCategories = (from = categories): Category[] => from.flatMap(one => [one, ...allCategories(one.within)])

const articleOf = (id?: string) => articles.find(article => article.id === Number(id)) ?? refuse('文章不存在')

export default endpoints({
  'GET /api/fenwshop/common/init': open(({ request }) => ({
    appStyle: { category_style: 4 },
    modulesData: {
      homeModules: frontPage,
      categoryModules: categories.map(categoryOf),
      searchModules: ['缓震跑鞋', '跳绳', '徒步背包', '篮球'].map(keywords => ({ keywords })),
    },
    adData: {
      pageAdverts,
      categoryAdverts: { 1: pageAdverts.slice(0, 1), 3: pageAdverts.slice(2), 5: pageAdverts.slice(1, 2) },
    },
    appConfig: {
      domain: new URL('/#', request.url).href,
      comment_switch: 'Y',
      privacy_protection: 8,
      user_agreement: 9,
      tel_phone: samplePhoneNumber(88_602_100),
      working_hours: '工作日 09:00 - 18:00',
    },
  })),

  'GET /api/fenwshop/page/index': open(
    ({ fields }) => shopPages.find(({ id }) => id === Number(fields.id)) ?? refuse('页面不存在'),
  ),
  'GET /api/fenwshop/page/goods': open(({ fields }) => listOf(fields.ids).map(id => goodsRow(goodsOf(id)))),
  'GET /api/fenwshop/page/article': open(({ fields }) => listOf(fields.ids).map(id => articleRow(articleOf(id)))),
  'GET /api/fenwshop/page/headlines': open(() => headlines.map(articleRow)),
  'GET /api/fenwshop/page/activity': open(({ fields }) =>
    recordsOf(fields.data).map(({ ware, ...entry }) => ({ ...entry, image: ware && photoUrl(`ware-${ware}`) })),
  ),
  'GET /api/fenwshop/page/category': open(({ fields }) =>
    recordsOf(fields.data).flatMap(({ categoryLink }) =>
      allCategories()
        .filter(({ id }) => id === Number(categoryLink))
        .map(categoryOf),
    ),
  ),

  'GET /api/fenwshop/article/adDetails': open(
    ({ fields }) => adverts.find(({ id }) => id === Number(fields.id)) ?? refuse('活动已结束'),
  ),
})
