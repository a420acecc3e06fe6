import { renderAsync } from '@resvg/resvg-js'
import { Hono } from 'hono'
import { drawPhoto } from '../drawing/photo'
import { drawCertificate, drawVolunteerCertificate } from './certificate'
import { drawPoster } from './posters'
import { posters } from './data/content'
import { files } from './data/files'

/** The image store: what people sent, and the drawn pictures of the sample data. */
export const pictures = new Hono().get('/*', async c => {
  const file = files.read(c.req.path)
  if (!file) {
    const svg = draw(
      c.req.path
        .split('/')
        .at(-1)!
        .replace(/\.\w+$/, ''),
    )
    if (!svg) return c.notFound()
    const headers = { 'cache-control': 'max-age=60', vary: 'accept' }
    // Pages get the SVG itself. Downloads get a PNG, as they are saved or shared, and photo albums take no SVG.
    if (c.req.header('accept')?.includes('image/svg'))
      return c.body(svg, 200, { ...headers, 'content-type': 'image/svg+xml' })
    return c.body(await renderPng(svg), 200, { ...headers, 'content-type': 'image/png' })
  }

  // Videos are requested in parts, to play from any moment.
  const { type, bytes } = file
  const headers = { 'content-type': type, 'accept-ranges': 'bytes', 'x-content-type-options': 'nosniff' }
  const [, from, to] = c.req.header('range')?.match(/^bytes=(\d+)-(\d*)$/) ?? []
  if (from === undefined) return c.body(bytes, 200, headers)
  const end = Math.min(Number(to || Infinity), bytes.length - 1)
  const part = bytes.slice(Number(from), end + 1)
  return c.body(part, 206, { ...headers, 'content-range': `bytes ${from}-${end}/${bytes.length}` })
})

function draw(name: string) {
  const poster = posters.find(poster => poster.name === name)
  if (poster) return drawPoster(poster)
  const [, entry] = /^certificate-(\d+)$/.exec(name) ?? []
  if (entry) return drawCertificate(Number(entry))
  const [, volunteer] = /^thanks-(\d+)$/.exec(name) ?? []
  if (volunteer) return drawVolunteerCertificate(Number(volunteer))
  try {
    return drawPhoto(name)
  } catch (error) {
    console.warn(`No picture ${name}: ${error instanceof Error ? error.message : error}`)
  }
}

/** Converts an SVG to a PNG, as wide as the posters that the app draws. */
async function renderPng(svg: string) {
  const picture = await renderAsync(svg, { fitTo: { mode: 'width', value: 1080 }, font: { loadSystemFonts: true } })
  return new Uint8Array(picture.asPng())
}
