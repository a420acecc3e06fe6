import { onUnmounted, reactive } from 'vue'
import { addon } from '@/core/api/addon'
import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { POSTS_CHANGED_EVENT } from '@/core/content/feed-post'
import { session } from '@/core/session/session'
import { events } from '@/platform/events'
import { noteFollow } from '@/ui/people/follows'
import { useToggle } from '@/ui/actions/toggle'
import { usePagedList, withRows } from '@/ui/lists/paged-list'

/** A post in the city's feed. */
export interface FeedPost {
  id: number
  user_id: number
  nickname: string
  avatar: string
  /** When the post was published, as text for the user. */
  createtime: string
  /** The text of the post. For a run: its distance, time and pace, separated by "/". */
  dynamic: string
  /** What the post contains: 0 pictures, 1 a video, 2 a run, 3 a web page. */
  urltype: number
  images: string[]
  /** Path of the video, or address of the run's map. */
  image: string
  /** The web page to open, as JSON: its path, title and cover. */
  extend?: string
  likes: number
  /** 1 if the user likes the post, 2 if not. */
  melikes: number
  collection: number
  comment: number
}

/** A post as the endpoints send it: some leave fields out, or name them differently. */
export interface PostRow extends Partial<Omit<FeedPost, 'collection'>> {
  id: number
  user_id: number
  userinfo?: { nickname: string; avatar: string }
  image_text?: string[]
  community?: number
  collection?: number | string
  /** 1 if the user follows the author. */
  meit?: number
}

const postsById = new Map<number, FeedPost>()

const BLANK = {
  nickname: '',
  avatar: '',
  createtime: '',
  dynamic: '',
  urltype: 0,
  images: [],
  image: '',
  likes: 0,
  melikes: 2,
  comment: 0,
}

/** Some endpoints send these as text. */
const NUMERIC_FIELDS = ['id', 'user_id', 'urltype', 'likes', 'melikes', 'comment'] as const

/** Removes the fields that are `null`, so that they don't overwrite values from other replies. */
const withoutNulls = <Row extends object>(row: Row) =>
  Object.fromEntries(Object.entries(row).filter(([, value]) => value != null)) as Row

/** Takes only these fields from the author's record: its `id` is not that of the post. */
const authorOf = ({ nickname, avatar }: Partial<FeedPost> = {}) => withoutNulls({ nickname, avatar })

/**
 * Converts a post from the servers. All pages share one record of each post, so that a like on one page shows on all.
 */
export function readPost(answer: PostRow): FeedPost {
  const {
    userinfo,
    image_text,
    images = image_text,
    community,
    comment = community,
    collection,
    meit,
    ...row
  } = withoutNulls(answer)
  const id = Number(row.id)
  const post = postsById.get(id) ?? reactive({ ...BLANK, ...row, collection: 0 })
  postsById.set(id, post)
  Object.assign(post, row, authorOf(userinfo), { collection: Number(collection) || 0 })
  if (Array.isArray(images)) post.images = images
  if (comment !== undefined) post.comment = comment
  for (const name of NUMERIC_FIELDS) post[name] = Number(post[name])
  if (meit !== undefined) noteFollow(post.user_id, Number(meit) === 1)
  return post
}

/** The user's latest post. */
export async function fetchLatestOwnPost() {
  const page = await v1.dynamicList<Paged<PostRow>>({ page: 1, limit: 1, user_id: session.vuex_user.id })
  return withRows(page, readPost).data.at(0)
}

export function usePosts(load: (page: number) => Promise<Paged<PostRow>>) {
  const list = usePagedList(async page => {
    const answer = await load(page)
    return { ...answer, ...withRows(answer, readPost) }
  })
  onUnmounted(events.on(POSTS_CHANGED_EVENT, list.renew))
  return list
}

export const isLiked = ({ melikes }: FeedPost) => melikes !== 2

export const toggleLike = useToggle<FeedPost>({
  isOn: isLiked,
  show: (post, isOn) => Object.assign(post, { melikes: isOn ? 1 : 2, likes: post.likes + (isOn ? 1 : -1) }),
  send: ({ id }, isOn) => addon.communityLike({ dynamicID: id, type: isOn ? 8 : 9 }),
})
