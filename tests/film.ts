import { createWriteStream, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { renderAsync } from '@resvg/resvg-js'
import { renderSVG } from 'uqr'
import { EXERCISES } from '../drawing/exercises'
import { firstPostureOf, figureAt, middleOf, type Movement } from '../drawing/movement'

const RATE = 30

/** Light from one side: without it, nobody takes the flat figures for people. */
const LIGHT =
  '<filter id="light" x="-30%" y="-30%" width="160%" height="160%"><feGaussianBlur in="SourceAlpha" stdDeviation="1.6"/>' +
  '<feDiffuseLighting surfaceScale="4" diffuseConstant="1.15" result="lit"><feDistantLight azimuth="240" elevation="55"/>' +
  '</feDiffuseLighting><feComposite in="SourceGraphic" in2="lit" operator="arithmetic" k1="1" k2=".1"/>' +
  '<feComposite in2="SourceAlpha" operator="in"/></filter>'

/** Without eyes and a mouth, whoever faces us may be seen from behind, with left and right exchanged. */
const FACE = '<path d="M-3.3 -.6h2.2M1.1 -.6h2.2M-1.8 3.2h3.6" stroke="#222" stroke-width="1.1"/>'

/** What a phone's camera sees of an exercise after so many seconds. */
function pictureOf(movement: Movement, seconds: number) {
  const [width, height, size] = movement.onSide || movement.propped ? [480, 360, 3.3] : [360, 480, 3.45]
  const figure = figureAt(seconds < 0 ? firstPostureOf(movement) : movement, Math.max(0, seconds), {
    skin: 1,
    shirt: '#8d3b3b',
    shorts: '#39445c',
  })
  // The figures are drawn as in a mirror.
  const place = `translate(${width / 2} ${height * 0.92}) scale(${-size} ${size}) translate(${-middleOf(movement)})`
  const lit = figure
    .replace(/<(?=g fill|path)(\w+)/g, '<$1 filter="url(#light)"')
    .replace(/<ellipse rx="5.4".*?<path.*?>/, `$&${FACE}`)
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${LIGHT}` +
    `<path d="M0 0h${width}v${height}H0z" fill="#c5cacb"/>` +
    `<g transform="${place}">${lit}</g></svg>`
  )
}

/** Somebody who gets ready for a second and then does the exercise once, over and over. Answers the path of the film. */
export function filmOf(name: string) {
  const movement = EXERCISES[name]!
  const { steps, pace = 0.5 } = movement
  const frames = Math.ceil((1 + steps.length * pace) * RATE)
  return write(name, frames, frame => pictureOf(movement, frame / RATE - 1))
}

/** A code that somebody holds before the camera. */
export const filmOfCode = (text: string) => write('code', 1, () => renderSVG(text, { border: 4 }))

async function write(name: string, frames: number, pictureAt: (frame: number) => string) {
  const folder = mkdtempSync(join(tmpdir(), 'quenlo-film-'))
  process.on('exit', () => rmSync(folder, { recursive: true }))
  const path = join(folder, `${name}.y4m`)
  const film = createWriteStream(path)
  for (let frame = 0; frame < frames; frame++) {
    const { pixels, width, height } = await renderAsync(pictureAt(frame))
    if (!frame) film.write(`YUV4MPEG2 W${width} H${height} F${RATE}:1 Ip A1:1 C420jpeg\n`)
    film.write('FRAME\n')
    film.write(toYuv(pixels, width, height))
  }
  await new Promise<void>(done => film.end(done))
  return path
}

/** Brightness of every point, then both colours of every second one in every second line. */
function toYuv(rgba: Uint8Array, width: number, height: number) {
  const size = width * height
  const yuv = Buffer.alloc((size * 3) / 2)
  for (let at = 0; at < size; at++) {
    const [r, g, b] = rgba.subarray(at * 4)
    yuv[at] = 0.299 * r! + 0.587 * g! + 0.114 * b!
    const [x, y] = [at % width, Math.floor(at / width)]
    if (x % 2 || y % 2) continue
    const colour = size + ((y / 2) * width) / 2 + x / 2
    yuv[colour] = 128 - 0.169 * r! - 0.331 * g! + 0.5 * b!
    yuv[colour + size / 4] = 128 + 0.5 * r! - 0.419 * g! - 0.081 * b!
  }
  return yuv
}
