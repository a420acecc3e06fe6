import { endpoints, listOf, paged, photoUrl, recordsOf, refuse } from '../../api'
import { unixSeconds } from '../../data/dates'
import { purchaseOf, purchaseStateOf } from '../../data/shop/purchases'
import { addReview, reviewsOf } from '../../data/shop/reviews'

/** The three ratings that the app offers, and their stars. */
const VERDICTS = [
  { text: '好评', stars: 5 },
  { text: '中评', stars: 3 },
  { text: '差评', stars: 1 },
]
const verdictOf = (stars: number) => (VERDICTS.find(verdict => stars >= verdict.stars) ?? VERDICTS[2]!).text

export default endpoints({
  'POST /api/fenwshop/order/commentOrder': ({ user, fields }) => {
    const purchase = purchaseOf(user.id, fields.order_id)
    if (purchaseStateOf(purchase) !== 'received') refuse('订单当前不能评论')
    for (const { id, state, comment = '', imgList } of recordsOf(fields.goodsList)) {
      const line = purchase.lines.find(line => line.id === Number(id)) ?? refuse('商品不在订单中')
      const { goods, sku } = line
      const { stars } = VERDICTS[Number(state)] ?? refuse('请选择评价')
      const given = { goods, person: user.id, line, options: sku.options, stars, text: comment }
      addReview({ ...given, photos: listOf(imgList) })
    }
    purchase.reviewed = new Date()
  },
  'GET /api/fenwshop/user/comment': ({ user, fields }) =>
    paged(
      reviewsOf({ person: user.id }).map(({ id, goods, line, stars, text, photos, time }) => ({
        id,
        createtime: unixSeconds(time),
        score: stars,
        content: text,
        images: photos.map(photoUrl),
        goods_id: goods.id,
        order_goods: {
          image: photoUrl(goods.photos[0]!),
          title: goods.title,
          price: (line?.price ?? goods.skus[0]!.price).toFixed(2),
        },
        state_text: verdictOf(stars),
      })),
      fields,
    ),
})
