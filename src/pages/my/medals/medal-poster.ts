import type { PosterStep } from '@/ui/sharing/poster'
import { posterFoot } from '../records/sport-poster'

/**
 * Places of the medals on the poster, three in a row. If they don't fit on the white card, they get smaller, with more
 * in a row.
 */
export function medalPlaces(count: number) {
  const CARD = 420
  let columns = 3
  while (Math.ceil(count / columns) * (252 / columns) > CARD) columns++
  const share = 3 / columns
  const row = Math.min(120 * share, CARD / Math.ceil(count / columns))
  return Array.from({ length: count }, (_, at) => ({
    x: 30 + (at % columns) * 95 * share,
    y: 120 + Math.floor(at / columns) * row,
    w: 80 * share,
    h: 80 * share,
    radius: 5,
  }))
}

export function medalPoster(pictures: string[], user: { nickname: string; avatar: string }) {
  const white = { color: '#ffffff' }
  return [
    { fill: '#0084ff', x: 0, y: 0, w: 335, h: 675, radius: 15 },
    { fill: '#ffffff', x: 18, y: 110, w: 300, h: 430, radius: 15 },
    { fill: '#ffffff', x: 18, y: 560, w: 300, h: 105, radius: 15 },
    { picture: user.avatar, x: 25, y: 25, w: 60, h: 60, radius: 30 },
    { text: user.nickname, x: 95, y: 48, size: 18, weight: 'bold', maxWidth: 215, ...white },
    { text: '我的奖章', x: 95, y: 75, size: 16, ...white },
    { text: `${pictures.length}枚`, x: 175, y: 80, size: 30, ...white },
    ...medalPlaces(pictures.length).map((place, at) => ({ picture: pictures[at], ...place })),
    ...posterFoot,
  ] satisfies PosterStep[]
}
