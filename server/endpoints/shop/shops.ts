import { endpoints, open } from '../../api'
import { isMarked } from '../../data/shop/marks'
import { pageOfShop } from '../../data/shop/pages'
import { shopOf, type Shop } from '../../data/shop/shops'
import { shopRow } from './goods'

const shelfOf = ({ id, name, within }: Shop['shelves'][number]) => ({ id, name, childlist: within })

export default endpoints({
  'GET /api/fenwshop/shop/page': open(({ fields, user }) => {
    const shop = shopOf(fields.id)
    return {
      shop: { ...shopRow(shop), follow: isMarked(user?.id, 'shop', shop.id), bio: `<p>${shop.bio}</p>` },
      category: shop.shelves.map(shelfOf),
      page: pageOfShop(shop.id, shop.name, shop.bio),
    }
  }),
})
