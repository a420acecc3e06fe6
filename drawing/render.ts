import { createHash, randomUUID } from 'node:crypto'
import { mkdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { renderAsync } from '@resvg/resvg-js'
import { encode } from 'modern-gif'
import { PICTURES } from './pictures'

const CACHE_FOLDER = fileURLToPath(new URL('../node_modules/.cache/pictures/', import.meta.url))

/** Screens of phones have up to three pixels for one px of the page. */
const PIXELS_PER_PX = 3

const paint = (svg: string, width: number) =>
  renderAsync(svg, { fitTo: { mode: 'width', value: Math.round(width) }, font: { loadSystemFonts: false } })

async function gif(frames: string[], width: number) {
  const painted = await Promise.all(frames.map(svg => paint(svg, width)))
  const images = painted.map(({ pixels }) => ({ data: new Uint8ClampedArray(pixels), delay: 240 }))
  return Buffer.from(await encode({ width: painted[0]!.width, height: painted[0]!.height, frames: images }))
}

/** Returns the image for a drawing. It is made once, and stored until the drawing changes. */
async function cached(drawn: string, draw: () => Promise<Buffer>) {
  const file = CACHE_FOLDER + createHash('sha1').update(drawn).digest('hex')
  const known = await readFile(file).catch(() => undefined)
  if (known) return known
  const image = await draw()
  await mkdir(CACHE_FOLDER, { recursive: true })
  // Written under another name first, as several servers share the folder, and none may read half a file.
  const draft = `${file}.${randomUUID()}`
  await writeFile(draft, image)
  // On Windows, this fails if another server has stored the same image at the same time. One of them is enough.
  await rename(draft, file).catch(() => rm(draft))
  return image
}

/** The file at a path: an SVG for .svg, otherwise a PNG or GIF, which every server and canvas can handle. */
export async function renderPicture(path: string): Promise<{ type: string; data: Buffer } | undefined> {
  const picture = PICTURES[path]
  if (!picture) return undefined
  const { svg, frames } = picture
  if (path.endsWith('.svg')) return { type: 'image/svg+xml', data: Buffer.from(svg) }
  if (frames) return { type: 'image/gif', data: await cached(frames.join(''), () => gif(frames, picture.width * 2)) }
  const width = picture.width * PIXELS_PER_PX
  return { type: 'image/png', data: await cached(`${width}${svg}`, async () => (await paint(svg, width)).asPng()) }
}

export const picturePaths = () => Object.keys(PICTURES)
