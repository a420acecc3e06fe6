/** Makes the files that the sample videos play: `npx tsx server/videos/make.ts` (needs ffmpeg). */
import { execFileSync } from 'node:child_process'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { renderAsync } from '@resvg/resvg-js'
import { athlete, groundUnder, POSES, skeleton, type Kit, type Pose, type PoseName } from '../../drawing/athlete'
import { GEAR } from '../../drawing/gear'
import { blend } from '../../drawing/movement'
import { PEOPLE } from '../../drawing/people'
import { scene, type Scene } from '../../drawing/scene'

const [WIDTH, HEIGHT, RATE, SECONDS] = [640, 360, 25, 8]

type Angles = readonly [number, number, number]

/** The poses of a leg during a step: it lands, passes under the body, pushes off, swings and reaches forward. */
const LEG_POSES: readonly Angles[] = [
  [34, 4, 92],
  [6, -14, 90],
  [-30, -44, 30],
  [-14, -104, -20],
  [36, -72, 20],
  [62, -6, 78],
]

function leg(phase: number): Angles {
  const at = (phase % 1) * LEG_POSES.length
  const [from, to] = [LEG_POSES[Math.floor(at)]!, LEG_POSES[(Math.floor(at) + 1) % LEG_POSES.length]!]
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

/** A movement to and fro between two poses. */
const between =
  (from: Pose, to: Pose) =>
  (phase: number): Pose =>
    blend(from, to, (1 - Math.cos(phase * 2 * Math.PI)) / 2)

/** Swaps the arms and the legs of a pose, so that the far ones are in front. */
const mirrored = ({ nearArm, farArm, nearLeg, farLeg, ...pose }: Pose): Pose => ({
  ...pose,
  ...{ nearArm: farArm, farArm: nearArm, nearLeg: farLeg, farLeg: nearLeg },
})
const { walk, ride, lunge, smash } = POSES

interface Video {
  ground: Scene
  /** Whether the people move forward, so that the landscape passes by. */
  isUnderway?: boolean
  move: (phase: number) => Pose
  /** Seconds until a movement begins anew. */
  every: number
  /** The equipment to draw, by the name of the pose that uses it: `ride` means a bicycle. */
  gear?: PoseName
  hop?: number
  cast: { who: Kit; x: number; size: number }[]
}

const { man, zhe, ye, qing, gu, he, mu } = PEOPLE
const run = { isUnderway: true, move: running, every: 0.72, hop: 4 }

const videos: Record<string, Video> = {
  run: {
    ...run,
    ground: { place: 'river', tone: 'dawn', seed: 5 },
    cast: [
      { who: man, x: 380, size: 1.7 },
      { who: zhe, x: 240, size: 2 },
    ],
  },
  track: { ...run, ground: { place: 'track', tone: 'dusk', seed: 3 }, cast: [{ who: mu, x: 300, size: 2 }] },
  hike: {
    ground: { place: 'hills', tone: 'spring', seed: 8 },
    isUnderway: true,
    move: between(walk, mirrored(walk)),
    every: 1.2,
    cast: [
      { who: qing, x: 390, size: 1.7 },
      { who: ye, x: 250, size: 2 },
    ],
  },
  ride: {
    ground: { place: 'road', tone: 'dusk', seed: 4 },
    isUnderway: true,
    move: between(ride, { ...mirrored(ride), nearArm: ride.nearArm, farArm: ride.farArm }),
    every: 1,
    gear: 'ride',
    cast: [{ who: gu, x: 280, size: 1.9 }],
  },
  badminton: {
    ground: { place: 'hall', tone: 'day', seed: 6 },
    move: between(lunge, smash),
    every: 1.6,
    gear: 'smash',
    cast: [{ who: he, x: 300, size: 1.9 }],
  },
}

function figure({ move, every, gear, hop = 0 }: Video, { who, x, size }: Video['cast'][number], seconds: number) {
  const phase = seconds / every + x / 400
  const pose = move(phase)
  const ground = gear === 'ride' ? 57 : groundUnder(pose) + Math.abs(Math.sin(phase * 2 * Math.PI)) * hop
  const { behind = false, draw } = (gear && GEAR[gear]) ?? {}
  const held = draw?.(skeleton(pose), '#fff') ?? ''
  return (
    `<ellipse cx="${x + 6}" cy="336" rx="${size * (gear === 'ride' ? 46 : 30)}" ry="5" fill="#0a2568" opacity=".24"/>` +
    `<g transform="translate(${x} ${334 - size * ground}) scale(${size})">` +
    `${behind ? held : ''}${athlete(pose, who)}${behind ? '' : held}</g>`
  )
}

for (const [name, video] of Object.entries(videos)) {
  const folder = mkdtempSync(join(tmpdir(), 'film-'))
  const ground = scene({ width: video.isUnderway ? WIDTH * 2 : WIDTH, height: HEIGHT, ...video.ground }).svg
  for (let frame = 0; frame < RATE * SECONDS; frame++) {
    const pan = video.isUnderway ? (frame / (RATE * SECONDS)) * WIDTH : 0
    const svg =
      `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}">` +
      `<g transform="translate(${-pan})">${ground}</g>` +
      `${video.cast.map(each => figure(video, each, frame / RATE)).join('')}</svg>`
    writeFileSync(join(folder, `${String(frame).padStart(4, '0')}.png`), (await renderAsync(svg)).asPng())
  }
  const file = fileURLToPath(new URL(`${name}.mp4`, import.meta.url))
  const how = `-y -framerate ${RATE} -i ${folder}/%04d.png -c:v libx264 -pix_fmt yuv420p -crf 30 -preset veryslow`
  execFileSync('ffmpeg', [...how.split(' '), '-movflags', '+faststart', file], { stdio: 'ignore' })
}
