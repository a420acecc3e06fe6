import { oss } from '@/core/content/images'
import type { PosterStep } from '@/ui/sharing/poster'

/** A poster as the shop's staff set it up. */
export interface Template {
  /** Key in `posterSteps`: how the poster is drawn. */
  template: string
  background_url: string
  logo_src: string
  canvas_width: number
  canvas_height: number
  thumbnail_url: string
  thumbnail_width: number
}

interface PosterContent {
  /** The picture of the QR code. */
  code: string
  name: string
}

function shortName(name: string) {
  // Split into characters, as `slice` on the text could cut an emoji in two.
  const signs = [...name]
  return signs.length > 10 ? `${signs.slice(0, 10).join('')}...` : name
}

/** By template: the steps to draw its poster, either a picture above the user's name and code, or only the code. */
const posterSteps: Partial<Record<string, (template: Template, words: PosterContent) => PosterStep[]>> = {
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

export const canDraw = ({ template }: Template) => template in posterSteps
export const stepsOf = (template: Template, words: PosterContent) =>
  posterSteps[template.template]?.(template, words) ?? []
