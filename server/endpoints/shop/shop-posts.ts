import { endpoints, open, paged, photoUrl, refuse } from '../../api'
import { unixSeconds } from '../../data/dates'
import { hasBlockBetween } from '../../data/people/follows'
import { personOf, type Person } from '../../data/people/people'
import {
  addShopPostComment,
  shopPostOf,
  shopPosts,
  toggleLike,
  type ShopPost,
  type ShopPostKind,
} from '../../data/shop/shop-posts'
import { goods } from '../../data/shop/goods'
import { isMarked } from '../../data/shop/marks'
import { goodsRow, shopRow } from './goods'

const KINDS: Record<ShopPostKind, string> = {
  new: '上新',
  live: '直播',
  want: '征集',
  activity: '活动',
  show: '买家秀',
}
const TEXTS = { contentdown: '上拉显示更多', contentrefresh: '正在加载...', contentnomore: '没有更多数据了' }

const commentsFor = ({ comments }: ShopPost, user?: Person) =>
  comments.filter(({ person }) => !user || !hasBlockBetween(user.id, person))

const rowOf = (post: ShopPost, user?: Person) => ({
  id: post.id,
  shop_id: post.shop.id,
  shop: shopRow(post.shop),
  type: post.kind,
  type_text: KINDS[post.kind],
  content: post.content,
  images: post.photos.map(photoUrl),
  goods: post.goods.map(goodsRow),
  live: post.live && { state: 2, views: post.live.views, like: post.live.likes },
  isLive: false,
  isShopBut: post.kind === 'activity',
  isFollow: isMarked(user?.id, 'shop', post.shop.id),
  isLike: !!user && post.likes.has(user.id),
  like: post.liked + post.likes.size,
  views: post.views,
  comments: commentsFor(post, user).length,
  newGoods: post.kind === 'new' ? goods.filter(({ shop }) => shop === post.shop).length % 7 : 0,
  createtime: unixSeconds(post.time),
})

const allComments = () => shopPosts.flatMap(({ comments }) => comments)

export default endpoints({
  'GET /api/fenwshop/find/menu': open(() =>
    Object.entries({ all: '全部', ...KINDS }).map(([id, name]) => ({
      id,
      name,
      data: [],
      current_page: 1,
      status: 'more',
      contentText: TEXTS,
    })),
  ),
  'GET /api/fenwshop/find/find': open(({ user, fields }) =>
    paged(
      shopPosts.filter(({ kind }) => fields.type === 'all' || kind === fields.type).map(post => rowOf(post, user)),
      fields,
      5,
    ),
  ),
  'GET /api/fenwshop/live/endLive': open(({ fields }) => {
    const { id, content, photos, shop, live } = shopPostOf(fields.id)
    if (!live) refuse('直播不存在')
    const { views, likes } = live
    const title = content.replace(/<[^>]+>/g, '')
    return { id, title, image: photoUrl(photos[0]!), views, like: likes, shop_id: shop.id, shop: shopRow(shop) }
  }),
  'GET /api/fenwshop/find/follow': ({ user, fields }) =>
    paged(
      shopPosts.filter(({ likes }) => likes.has(user.id)).map(post => rowOf(post, user)),
      fields,
      5,
    ),
  'GET /api/fenwshop/find/details': open(({ user, fields }) => {
    const post = shopPostOf(fields.id)
    post.views++
    return rowOf(post, user)
  }),
  'GET /api/fenwshop/find/lists': open(({ user, fields }) =>
    paged(
      shopPosts
        .filter(({ id, shop }) => shop.id === Number(fields.shop_id) && id !== Number(fields.id))
        .map(post => rowOf(post, user)),
      fields,
      5,
    ),
  ),
  'POST /api/fenwshop/find/setFollow': ({ user, fields }) => toggleLike(shopPostOf(fields.id), user.id),
  'GET /api/fenwshop/find/comments': open(({ user, fields }) =>
    commentsFor(shopPostOf(fields.find_id), user).map(({ id, person, text, time, likes }) => ({
      id,
      user: { nickname: personOf(person)?.nickname, avatar: personOf(person)?.avatar },
      content: text,
      createtime: unixSeconds(time),
      like: likes.size,
      fenwqovar: !!user && likes.has(user.id),
    })),
  ),
  'GET /api/fenwshop/find/commentsLike': ({ user, fields }) =>
    toggleLike(
      allComments().find(({ id }) => id === Number(fields.id)) ?? refuse('评论已删除'),
      user.id,
      fields.state === 'true',
    ),
  'POST /api/fenwshop/find/addComments': ({ user, fields }) =>
    addShopPostComment(shopPostOf(fields.find_id), user.id, fields.content ?? ''),
})
