import { createCanvas, type CanvasContext } from '@/platform/canvas'
import { toast } from '@/platform/dialogs'
import { fileAddress, storeFile } from '@/platform/files'

interface Place {
  x: number
  y: number
}
interface Box extends Place {
  w: number
  h: number
  /** Rounds the corners; half the width makes a circle. */
  radius?: number
}
/** A picture, a coloured box or a text on a poster. Sizes are in the poster's own units. */
export type PosterStep =
  | (Box & { picture: string; border?: { width: number; color: string } })
  | (Box & { fill: string })
  | (Place & {
      /** May be null, such as the name of a user who has none yet. */
      text: string | number | null
      size: number
      color?: string
      weight?: number | 'bold'
      align?: CanvasTextAlign
      /** Longer texts end in dots. */
      maxWidth?: number
    })

/** The user who shares the poster. */
export interface Sharer {
  nickname?: string
  avatar?: string
}

/** Posters are enlarged until their short side has about this many pixels, so that they are sharp on any phone. */
const SHORT_SIDE_PX = 1080
const ONLY_FIGURES = /^[\d\s.,:'"’”+%/-]+$/

/**
 * Draws the pictures, boxes and texts of a poster in their order, and returns the path of the finished picture. If one
 * of them fails, a toast says so and it is left out: the rest of the poster is still useful.
 */
export async function drawPoster(
  { width, height, background = '#ffffff' }: { width: number; height: number; background?: string },
  steps: PosterStep[],
) {
  const scale = Math.max(1, Math.round(SHORT_SIDE_PX / Math.min(width, height)))
  const canvas = createCanvas(width * scale, height * scale)
  const { pen } = canvas
  pen.scale(scale, scale)
  await document.fonts.load('600 16px Figures')
  for (const step of [{ fill: background, x: 0, y: 0, w: width, h: height }, ...steps]) {
    pen.save()
    try {
      if ('text' in step) write(pen, step)
      else if ('fill' in step) fill(pen, step)
      else await drawPicture(pen, step)
    } catch {
      toast('图片加载失败')
    }
    pen.restore()
  }
  return storeFile(await canvas.toFile('image/png'), 'poster.png')
}

type Step<Kind extends string> = Extract<PosterStep, Record<Kind, unknown>>

function write(
  pen: CanvasContext,
  { text, x, y, size, color = '#000000', weight = 400, align = 'left', maxWidth }: Step<'text'>,
) {
  const words = String(text ?? '')
  const family = ONLY_FIGURES.test(words) ? 'Figures' : getComputedStyle(document.body).fontFamily
  pen.font = `${weight} ${size}px ${family}`
  pen.fillStyle = color
  pen.textAlign = align
  pen.fillText(maxWidth ? shortened(pen, words, maxWidth) : words, x, y)
}

function shortened(pen: CanvasContext, text: string, maxWidth: number) {
  if (pen.measureText(text).width <= maxWidth) return text
  // Split into whole characters: otherwise an emoji could be cut in two.
  const signs = [...text]
  while (signs.length && pen.measureText(`${signs.join('')}…`).width > maxWidth) signs.pop()
  return `${signs.join('')}…`
}

function fill(pen: CanvasContext, { fill, ...box }: Step<'fill'>) {
  pen.fillStyle = fill
  outline(pen, box)
  pen.fill()
}

async function drawPicture(pen: CanvasContext, { picture, border, ...box }: Step<'picture'>) {
  const image = await loadPicture(picture)
  outline(pen, box)
  pen.save()
  pen.clip()
  // The picture fills its box. What is too wide or too high is cut off evenly on both sides.
  const { x, y, w, h } = box
  const scale = Math.max(w / image.width, h / image.height)
  const [wide, high] = [image.width * scale, image.height * scale]
  pen.drawImage(image, x + (w - wide) / 2, y + (h - high) / 2, wide, high)
  pen.restore()
  if (!border) return
  pen.lineWidth = border.width
  pen.strokeStyle = border.color
  pen.stroke()
}

function outline(pen: CanvasContext, { x, y, w, h, radius = 0 }: Box) {
  const round = Math.min(radius, w / 2, h / 2)
  pen.beginPath()
  pen.moveTo(x + round, y)
  pen.arcTo(x + w, y, x + w, y + h, round)
  pen.arcTo(x + w, y + h, x, y + h, round)
  pen.arcTo(x, y + h, x, y, round)
  pen.arcTo(x, y, x + w, y, round)
  pen.closePath()
}

async function loadPicture(address: string) {
  const image = new Image()
  image.src = isElsewhere(address) ? await copyOf(address) : await fileAddress(address)
  await image.decode()
  return image
}

const isElsewhere = (address: string) => /^(https?:)?\/\//.test(address) && !address.startsWith(location.origin)

/**
 * Loads a picture from another site as a local copy: otherwise the canvas could no longer be read. The copy in the
 * browser's cache may lack the permission for that, so the picture is always fetched again.
 */
async function copyOf(address: string) {
  const answer = await fetch(address, { cache: 'reload' })
  return URL.createObjectURL(await answer.blob())
}
