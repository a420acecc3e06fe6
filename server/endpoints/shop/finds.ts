import { endpoints, open, paged, photo, refuse } from '../../api'
import { seconds } from '../../data/dates'
import { isApart } from '../../data/people/follows'
import { personOf, type Person } from '../../data/people/people'
import { comment, findOf, finds, toggleLike, type Find, type FindKind } from '../../data/shop/finds'
import { goods } from '../../data/shop/goods'
import { isMarked } from '../../data/shop/marks'
import { goodsRow, shopRow } from './goods'

const KINDS: Record<FindKind, string> = { new: '上新', live: '直播', want: '征集', activity: '活动', show: '买家秀' }
const TEXTS = { contentdown: '上拉显示更多', contentrefresh: '正在加载...', contentnomore: '没有更多数据了' }

const commentsFor = ({ comments }: Find, user?: Person) =>
  comments.filter(({ person }) => !user || !isApart(user.id, person))

const rowOf = (find: Find, user?: Person) => ({
  id: find.id,
  shop_id: find.shop.id,
  shop: shopRow(find.shop),
  type: find.kind,
  type_text: KINDS[find.kind],
  content: find.content,
  images: find.photos.map(photo),
  goods: find.goods.map(goodsRow),
  live: find.live && { state: 2, views: find.live.views, like: find.live.likes },
  isLive: false,
  isShopBut: find.kind === 'activity',
  isFollow: isMarked(user?.id, 'shop', find.shop.id),
  isLike: !!user && find.likes.has(user.id),
  like: find.liked + find.likes.size,
  views: find.views,
  comments: commentsFor(find, user).length,
  newGoods: find.kind === 'new' ? goods.filter(({ shop }) => shop === find.shop).length % 7 : 0,
  createtime: seconds(find.time),
})

const allComments = () => finds.flatMap(({ comments }) => comments)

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
      finds.filter(({ kind }) => fields.type === 'all' || kind === fields.type).map(find => rowOf(find, user)),
      fields,
      5,
    ),
  ),
  'GET /api/fenwshop/live/endLive': open(({ fields }) => {
    const { id, content, photos, shop, live } = findOf(fields.id)
    if (!live) refuse('直播不存在')
    const { views, likes } = live
    const title = content.replace(/<[^>]+>/g, '')
    return { id, title, image: photo(photos[0]!), views, like: likes, shop_id: shop.id, shop: shopRow(shop) }
  }),
  'GET /api/fenwshop/find/follow': ({ user, fields }) =>
    paged(
      finds.filter(({ likes }) => likes.has(user.id)).map(find => rowOf(find, user)),
      fields,
      5,
    ),
  'GET /api/fenwshop/find/details': open(({ user, fields }) => {
    const find = findOf(fields.id)
    find.views++
    return rowOf(find, user)
  }),
  'GET /api/fenwshop/find/lists': open(({ user, fields }) =>
    paged(
      finds
        .filter(({ id, shop }) => shop.id === Number(fields.shop_id) && id !== Number(fields.id))
        .map(find => rowOf(find, user)),
      fields,
      5,
    ),
  ),
  'POST /api/fenwshop/find/setFollow': ({ user, fields }) => toggleLike(findOf(fields.id), user.id),
  'GET /api/fenwshop/find/comments': open(({ user, fields }) =>
    commentsFor(findOf(fields.find_id), user).map(({ id, person, text, time, likes }) => ({
      id,
      user: { nickname: personOf(person)?.nickname, avatar: personOf(person)?.avatar },
      content: text,
      createtime: seconds(time),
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
    comment(findOf(fields.find_id), user.id, fields.content ?? ''),
})
