import { oss } from '@/core/images'
import type { PosterStep } from '@/ui/sharing/poster'

/** A poster as the shop's staff set it up. */
export interface Template {
  /** How it is drawn. */
  template: string
  background_url: string
  logo_src: string
  canvas_width: number
  canvas_height: number
  thumbnail_url: string
  thumbnail_width: number
}

interface Words {
  /** The picture of the code. */
  code: string
  name: string
}

function shortName(name: string) {
  // Sign by sign: an emoji would be cut in two.
  const signs = [...name]
  return signs.length > 10 ? `${signs.slice(0, 10).join('')}...` : name
}

/** A picture with somebody's name and code below it, or the code alone. */
const drawings: Partial<Record<string, (template: Template, words: Words) => PosterStep[]>> = {
  fenwshopqrlist001({ canvas_width: w, canvas_height, background_url, logo_src }, { code, name }) {
    const h = (667 * w) / 500
    const middle = h + (canvas_height - h) / 2
    return [
      { picture: oss(background_url, 350), x: 0, y: 0, w, h },
      { picture: oss(logo_src, 40, 40), x: 36, y: middle - 40, w: 80, h: 80, radius: 40 },
      { text: shortName(name), x: 126, y: middle - 8, size: 20 },
      { text: '长按扫描二维码~', x: 126, y: middle + 24, size: 16, color: '#999999' },
      { picture: code, x: w - 136, y: middle - 50, w: 100, h: 100 },
    ]
  },
  fenwshopqr: ({ canvas_width, canvas_height }, { code }) => [
    { picture: code, x: 15, y: 15, w: canvas_width - 30, h: canvas_height - 30 },
  ],
}

export const canDraw = ({ template }: Template) => template in drawings
export const stepsOf = (template: Template, words: Words) => drawings[template.template]?.(template, words) ?? []
