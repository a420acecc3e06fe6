import { createHash, randomUUID } from 'node:crypto'
import { mkdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { renderAsync } from '@resvg/resvg-js'
import { encode } from 'modern-gif'
import { PICTURES } from './pictures'

const CACHE = fileURLToPath(new URL('../node_modules/.cache/pictures/', import.meta.url))

/** Phones have up to three points a px. */
const DENSITY = 3

const paint = (svg: string, width: number) =>
  renderAsync(svg, { fitTo: { mode: 'width', value: Math.round(width) }, font: { loadSystemFonts: false } })

async function gif(frames: string[], width: number) {
  const painted = await Promise.all(frames.map(svg => paint(svg, width)))
  const images = painted.map(({ pixels }) => ({ data: new Uint8ClampedArray(pixels), delay: 240 }))
  return Buffer.from(await encode({ width: painted[0]!.width, height: painted[0]!.height, frames: images }))
}

/** Draws it once, and keeps it until the drawing changes. */
async function kept(drawn: string, draw: () => Promise<Buffer>) {
  const file = CACHE + createHash('sha1').update(drawn).digest('hex')
  const known = await readFile(file).catch(() => undefined)
  if (known) return known
  const image = await draw()
  await mkdir(CACHE, { recursive: true })
  // Whole or not at all: several servers share the folder.
  const draft = `${file}.${randomUUID()}`
  await writeFile(draft, image)
  // Windows refuses when two come with the same drawing: one of them is enough.
  await rename(draft, file).catch(() => rm(draft))
  return image
}

/** The bytes of the picture at a path: vector for .svg, points for the others, so that any host and canvas takes them. */
export async function renderPicture(path: string): Promise<{ type: string; data: Buffer } | undefined> {
  const picture = PICTURES[path]
  if (!picture) return undefined
  const { svg, frames } = picture
  if (path.endsWith('.svg')) return { type: 'image/svg+xml', data: Buffer.from(svg) }
  if (frames) return { type: 'image/gif', data: await kept(frames.join(''), () => gif(frames, picture.width * 2)) }
  const width = picture.width * DENSITY
  return { type: 'image/png', data: await kept(`${width}${svg}`, async () => (await paint(svg, width)).asPng()) }
}

export const picturePaths = () => Object.keys(PICTURES)
