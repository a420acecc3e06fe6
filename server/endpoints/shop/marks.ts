import { endpoints, paged, photoUrl } from '../../api'
import { unixSeconds } from '../../data/dates'
import { cheapest, goods } from '../../data/shop/goods'
import { countMarks, marksOf, toggleMark, type MarkKind } from '../../data/shop/marks'
import { shopOf, shops } from '../../data/shop/shops'

/** Goods that are no longer sold have neither title nor price. */
function goodsCard(id: number) {
  const found = goods.find(row => row.id === id)
  if (!found) return { title: '', image: '', like: 0, payment: 0, price: '', shop_id: 0 }
  return {
    title: found.title,
    image: photoUrl(found.photos[0]!),
    like: countMarks('favourite', id),
    payment: found.sold,
    price: cheapest(found).price,
    shop_id: found.shop.id,
  }
}

const goodsMarks = (person: number, kind: MarkKind) =>
  marksOf(person, kind).map(({ id, time }) => ({ goods_id: id, createtime: unixSeconds(time), goods: goodsCard(id) }))

export default endpoints({
  'GET /api/fenwshop/product/collect': ({ user, fields }) => paged(goodsMarks(user.id, 'favourite'), fields),
  'GET /api/fenwshop/product/footprint': ({ user, fields }) => paged(goodsMarks(user.id, 'seen'), fields, 20),
  'POST /api/fenwshop/shop/follow': ({ user, fields }) => toggleMark(user.id, 'shop', shopOf(fields.id).id),
  'GET /api/fenwshop/shop/followList': ({ user, fields }) =>
    paged(
      marksOf(user.id, 'shop').flatMap(({ id }) => {
        const shop = shops.find(shop => shop.id === id)
        if (!shop) return []
        const { name: shopname, photo: avatar, place, followers, isOwn } = shop
        const city = [place.province, place.city, place.district].join('/')
        const like = followers + countMarks('shop', id)
        return {
          shop_id: id,
          shop: { avatar: photoUrl(avatar), shopname, city, like, isself: Number(isOwn), state: 0 },
        }
      }),
      fields,
    ),
})
