/** Makes the videos that introduce the exercises: `npx tsx server/videos/make-exercises.ts` (needs ffmpeg). */
import { spawn } from 'node:child_process'
import { mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { renderAsync } from '@resvg/resvg-js'
import { EXERCISES } from '../../drawing/exercises'
import { PEOPLE } from '../../drawing/people'
import { figureAt, middleOf } from '../../drawing/movement'
import { scene } from '../../drawing/scene'

const [WIDTH, HEIGHT, RATE, SIZE] = [640, 360, 20, 2.3]
const folder = fileURLToPath(new URL('exercises/', import.meta.url))
mkdirSync(folder, { recursive: true })
const room = scene({ width: WIDTH, height: HEIGHT, place: 'room', tone: 'day', seed: 3 }).svg

for (const [name, movement] of Object.entries(EXERCISES)) {
  const { steps, pace = 0.5 } = movement
  const frames = steps.length === 1 ? 1 : Math.round(steps.length * pace * RATE)
  const middle = middleOf(movement)
  const encoder = spawn('ffmpeg', [
    ...`-v error -y -f rawvideo -pix_fmt rgba -s ${WIDTH}x${HEIGHT} -r ${RATE} -i -`.split(' '),
    ...`-vf loop=${Math.ceil((6 * RATE) / frames)}:${frames} -c:v libx264 -pix_fmt yuv420p -crf 32`.split(' '),
    ...['-movflags', '+faststart', `${folder}${name}.mp4`],
  ])
  for (let frame = 0; frame < frames; frame++) {
    const figure = figureAt(movement, frame / RATE, PEOPLE.yue)
    const svg =
      `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}">${room}` +
      `<g transform="translate(${WIDTH / 2 - middle * SIZE} 326) scale(${SIZE})">${figure}</g></svg>`
    encoder.stdin.write((await renderAsync(svg)).pixels)
  }
  encoder.stdin.end()
  await new Promise(done => encoder.on('close', done))
  console.log(name)
}
