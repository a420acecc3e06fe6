import { createHash } from 'node:crypto'
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { renderAsync } from '@resvg/resvg-js'
import { PICTURES } from './pictures'
import type { Picture } from './svg'

const CACHE = fileURLToPath(new URL('../node_modules/.cache/pictures/', import.meta.url))

/** Phones have up to three points a px. */
const DENSITY = 3

async function png({ svg, width }: Picture) {
  const file = `${CACHE}${createHash('sha1').update(svg).digest('hex')}.png`
  const drawn = await readFile(file).catch(() => undefined)
  if (drawn) return drawn
  const image = (await renderAsync(svg, { fitTo: { mode: 'width', value: width * DENSITY } })).asPng()
  await mkdir(CACHE, { recursive: true })
  // Whole or not at all: several servers share the folder.
  const draft = `${file}.${process.pid}`
  await writeFile(draft, image)
  await rename(draft, file)
  return image
}

/** The bytes of the picture at a path: vector for .svg, a real PNG for the others, so that any host and canvas takes them. */
export async function renderPicture(path: string): Promise<{ type: string; data: Buffer } | undefined> {
  const picture = PICTURES[path]
  if (!picture) return undefined
  return path.endsWith('.svg')
    ? { type: 'image/svg+xml', data: Buffer.from(picture.svg) }
    : { type: 'image/png', data: await png(picture) }
}

export const picturePaths = () => Object.keys(PICTURES)
