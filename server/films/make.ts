/** Makes the film that the sample videos play: `npx tsx server/films/make.ts` (needs ffmpeg). */
import { execFileSync } from 'node:child_process'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { renderAsync } from '@resvg/resvg-js'
import { athlete, groundUnder, type Kit, type Pose } from '../../drawing/athlete'
import { PEOPLE } from '../../drawing/people'
import { scene } from '../../drawing/scene'

const [WIDTH, HEIGHT, RATE, SECONDS, STRIDE] = [640, 360, 25, 8, 18]

type Angles = readonly [number, number, number]

/** A leg on its way round: it lands, passes under the body, pushes off, swings and reaches forward. */
const LEG: readonly Angles[] = [
  [34, 4, 92],
  [6, -14, 90],
  [-30, -44, 30],
  [-14, -104, -20],
  [36, -72, 20],
  [62, -6, 78],
]

function leg(phase: number): Angles {
  const at = (phase % 1) * LEG.length
  const [from, to] = [LEG[Math.floor(at)]!, LEG[(Math.floor(at) + 1) % LEG.length]!]
  const share = (1 - Math.cos((at % 1) * Math.PI)) / 2
  const mix = (part: 0 | 1 | 2) => from[part] + (to[part] - from[part]) * share
  return [mix(0), mix(1), mix(2)]
}

const running = (phase: number): Pose => {
  const swing = Math.cos(phase * 2 * Math.PI)
  return {
    lean: 9,
    head: 5,
    nearLeg: leg(phase),
    farLeg: leg(phase + 0.5),
    nearArm: [-swing * 46 - 6, 70 - swing * 34],
    farArm: [swing * 46 - 6, 70 + swing * 34],
  }
}

const folder = mkdtempSync(join(tmpdir(), 'film-'))
const shore = scene({ width: WIDTH * 2, height: HEIGHT, place: 'river', tone: 'dawn', seed: 5 }).svg
const runner = (frame: number, x: number, size: number, late: number, kit: Kit) => {
  const phase = frame / STRIDE + late
  const pose = running(phase)
  const hop = Math.abs(Math.sin(phase * 2 * Math.PI)) * 4
  return (
    `<ellipse cx="${x + 6}" cy="336" rx="${size * 30}" ry="5" fill="#0a2568" opacity=".24"/>` +
    `<g transform="translate(${x} ${334 - size * (groundUnder(pose) + hop)}) scale(${size})">${athlete(pose, kit)}</g>`
  )
}

for (let frame = 0; frame < RATE * SECONDS; frame++) {
  const pan = (frame / (RATE * SECONDS)) * WIDTH
  const svg =
    `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}">` +
    `<g transform="translate(${-pan})">${shore}</g>` +
    runner(frame, 380, 1.7, 0.3, PEOPLE.man) +
    runner(frame, 240, 2, 0, PEOPLE.zhe) +
    '</svg>'
  writeFileSync(join(folder, `${String(frame).padStart(4, '0')}.png`), (await renderAsync(svg)).asPng())
}
const film = fileURLToPath(new URL('run.mp4', import.meta.url))
const how = `-y -framerate ${RATE} -i ${folder}/%04d.png -c:v libx264 -pix_fmt yuv420p -crf 30 -preset veryslow`
execFileSync('ffmpeg', [...how.split(' '), '-movflags', '+faststart', film], { stdio: 'ignore' })
