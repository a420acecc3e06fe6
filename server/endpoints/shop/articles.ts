import { endpoints, open, paged, refuse } from '../../api'
import { articleRow, articles } from '../../data/shop/articles'

export default endpoints({
  'POST /api/fenwshop/article/getList': open(({ fields }) =>
    paged(articles.filter(({ type }) => type === fields.type).map(articleRow), fields),
  ),
  'GET /api/fenwshop/article/details': open(({ fields }) => {
    const article = articles.find(({ id }) => id === Number(fields.id)) ?? refuse('文章不存在')
    return { ...articleRow(article), content: article.content }
  }),
})
