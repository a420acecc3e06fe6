import { oss } from '@/core/content/images'
import { parseList } from '@/core/api/records'
import type { VenueRow } from './catalogue'

/** Pictures for venues without a photograph, by category. */
const PICTURES: Record<string, string> = {
  1: '/static/venue/gym.png',
  2: '/static/venue/gymnasium.png',
  3: '/static/venue/path.png',
  4: '/static/venue/venue.png',
}

export const pictureOf = (category?: number | string) => PICTURES[category ?? '']

export const coverOf = ({ cover, cid }: Pick<VenueRow, 'cover' | 'cid'>) =>
  cover ? oss(cover, 88, 88, 2) : (pictureOf(cid) ?? PICTURES[4])

/** What the list says about a venue. `more` is hidden until the user unfolds it. */
export function servicesOf({ tagname, is_ball, is_ticket, book_method, ball_minprice }: VenueRow) {
  const tags = parseList(tagname ?? []).map(({ title }) => ({ mark: '', text: title }))
  const services = [
    ...(Number(is_ball) === 1
      ? [{ mark: '订', text: ball_minprice ? `场地预定${ball_minprice}元起` : '场地预定' }]
      : []),
    ...(Number(is_ticket) === 1 ? [{ mark: '票', text: '支持在线预定门票' }] : []),
  ]
  const all = [...tags, ...(Number(book_method) === 0 ? services : [])]
  const { length } = tags
  const seen = length > 6 ? 6 : length > 2 ? length : length + 1
  return { seen: all.slice(0, seen), more: all.slice(seen) }
}
