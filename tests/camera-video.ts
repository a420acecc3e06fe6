import { createWriteStream, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { renderAsync } from '@resvg/resvg-js'
import { renderSVG } from 'uqr'
import { EXERCISES } from '../drawing/exercises'
import { firstPostureOf, figureAt, middleOf, type Movement } from '../drawing/movement'

const FRAMES_PER_SECOND = 30

/** Light from one side. Without it, the pose detection doesn't recognise the flat figures as people. */
const LIGHT_FILTER =
  '<filter id="light" x="-30%" y="-30%" width="160%" height="160%"><feGaussianBlur in="SourceAlpha" stdDeviation="1.6"/>' +
  '<feDiffuseLighting surfaceScale="4" diffuseConstant="1.15" result="lit"><feDistantLight azimuth="240" elevation="55"/>' +
  '</feDiffuseLighting><feComposite in="SourceGraphic" in2="lit" operator="arithmetic" k1="1" k2=".1"/>' +
  '<feComposite in2="SourceAlpha" operator="in"/></filter>'

/** Eyes and a mouth. Without them, the pose detection may take the front for the back, and swap left and right. */
const FACE = '<path d="M-3.3 -.6h2.2M1.1 -.6h2.2M-1.8 3.2h3.6" stroke="#222" stroke-width="1.1"/>'

/** What a phone's camera sees after so many seconds of an exercise. Before second 0, the person gets ready. */
function pictureOf(movement: Movement, seconds: number) {
  const [width, height, size] = movement.onSide || movement.propped ? [480, 360, 3.3] : [360, 480, 3.45]
  const figure = figureAt(seconds < 0 ? firstPostureOf(movement) : movement, Math.max(0, seconds), {
    skin: 1,
    shirt: '#8d3b3b',
    shorts: '#39445c',
  })
  // The figures are drawn as in a mirror, so they are flipped here.
  const place = `translate(${width / 2} ${height * 0.92}) scale(${-size} ${size}) translate(${-middleOf(movement)})`
  const lit = figure
    .replace(/<(?=g fill|path)(\w+)/g, '<$1 filter="url(#light)"')
    .replace(/<ellipse rx="5.4".*?<path.*?>/, `$&${FACE}`)
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${LIGHT_FILTER}` +
    `<path d="M0 0h${width}v${height}H0z" fill="#c5cacb"/>` +
    `<g transform="${place}">${lit}</g></svg>`
  )
}

/**
 * Makes a video of a person who gets ready for a second and then does the exercise once. The camera repeats it
 * endlessly. Returns the video's path.
 */
export function cameraVideoOf(name: string) {
  const movement = EXERCISES[name]!
  const { steps, pace = 0.5 } = movement
  const frames = Math.ceil((1 + steps.length * pace) * FRAMES_PER_SECOND)
  return writeVideo(name, frames, frame => pictureOf(movement, frame / FRAMES_PER_SECOND - 1))
}

/** Makes a video of a QR code that is held before the camera. Returns its path. */
export const cameraVideoOfCode = (text: string) => cameraVideoOfPicture(renderSVG(text, { border: 4 }))
export const cameraVideoOfPicture = (svg: string) => writeVideo('code', 1, () => svg)

async function writeVideo(name: string, frames: number, pictureAt: (frame: number) => string) {
  const folder = mkdtempSync(join(tmpdir(), 'quenlo-film-'))
  process.on('exit', () => rmSync(folder, { recursive: true }))
  const path = join(folder, `${name}.y4m`)
  const video = createWriteStream(path)
  for (let frame = 0; frame < frames; frame++) {
    const { pixels, width, height } = await renderAsync(pictureAt(frame))
    if (!frame) video.write(`YUV4MPEG2 W${width} H${height} F${FRAMES_PER_SECOND}:1 Ip A1:1 C420jpeg\n`)
    video.write('FRAME\n')
    video.write(toYuv(pixels, width, height))
  }
  await new Promise<void>(done => video.end(done))
  return path
}

/** Converts RGBA to the video's format: the brightness of each pixel, then two colour values for each 2×2 pixels. */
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
