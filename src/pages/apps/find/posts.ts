import { reactive } from 'vue'
import { shop } from '@/core/api/shop'
import type { Paged } from '@/core/api/client'
import { parseRecord } from '@/core/api/records'
import { toggleTo } from '@/core/api/toggle-to'
import { useToggle } from '@/ui/actions/toggle'
import { withRows } from '@/ui/lists/paged-list'
import type { GoodsRow } from '@/ui/shop/goods'

/** A post of a shop. */
export interface ShopPost {
  id: number
  shop_id: number
  shop: { avatar: string; shopname: string } | null
  type: string
  type_text: string
  content: string
  images: string[] | null
  goods: GoodsRow[] | null
  /** The live broadcast that the post is about. `state` is 1 while it is on air. */
  live?: { state: number; views: number; like: number } | null
  /** The live broadcast that the shop is showing now. */
  isLive: false | { id: number }
  isShopBut: boolean
  isFollow: boolean
  isLike: boolean
  like: number
  views: number
  comments: number
  newGoods: number
  createtime: number
}

interface Follow {
  id: number
  on: boolean
}
/** By shop id: whether the user follows the shop. All posts of a shop share this record, so a change shows in each. */
const follows = reactive(new Map<number, Follow>())
export const shopFollowOf = (post: ShopPost) => follows.get(post.shop_id)

function readAndRemember(told: ShopPost) {
  const post = parseRecord(told, {
    isFollow: false,
    isLike: false,
    like: 0,
    views: 0,
    comments: 0,
    images: [''],
    goods: [{ id: 0, image: '', title: '' }],
  } as ShopPost)
  const known = follows.get(post.shop_id)
  if (known) known.on = post.isFollow
  else follows.set(post.shop_id, { id: post.shop_id, on: post.isFollow })
  return post
}
export const readShopPosts = (posts: Paged<ShopPost>) => withRows(posts, readAndRemember)
export const readShopPost = readAndRemember

export const toggleShopFollow = useToggle<Follow>({
  isOn: ({ on }) => on,
  show: (follow, on) => (follow.on = on),
  send: ({ id }, on) => toggleTo(on, () => shop.followShop({ id })),
})

export const usePostLike = (now: () => ShopPost) =>
  useToggle({
    now,
    isOn: ({ isLike }) => isLike,
    show: (post, on) => Object.assign(post, { isLike: on, like: Number(post.like) + (on ? 1 : -1) }),
    send: ({ id }, on) => toggleTo(on, () => shop.likeFind({ id })),
  })

/** Turns the line breaks of plain text into `<br>`. HTML stays as it is. */
export const inParagraphs = (content?: string | null) =>
  /<\w/.test(content ?? '') ? content : content?.trim().replace(/\r?\n/g, '<br>')

/** The text without HTML and without spaces. */
export const plainText = (content?: string | null) => (content ?? '').replace(/<[^>]*>|&nbsp;|\s/g, '')
