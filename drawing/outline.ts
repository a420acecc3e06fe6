import { athlete, type Pose } from './athlete'
import { athleteFromFront, type FrontPose } from './front'
import { drawing, type Picture } from './svg'

export interface Frame {
  width: number
  height: number
  /** Px for each unit of the body, which is 112 high. */
  scale: number
  /** Where the hip is in the picture. */
  hip: readonly [x: number, y: number]
  /** For a phone that lies on its side: its top is the right edge of the upright screen. */
  turned?: boolean
  /** Looks to the left. */
  mirrored?: boolean
}

const inOnePaint = (figure: string, paint: string, swell: number) =>
  `<g stroke="${paint}" stroke-width="${swell}" stroke-linejoin="round">` +
  `${figure.replace(/(fill|stroke)="(?!none)[^"]*"/g, `$1="${paint}"`)}</g>`

/** The white contour into which somebody steps before the camera counts. */
export function outline(pose: Pose | FrontPose, { width, height, scale, hip, turned, mirrored }: Frame): Picture {
  const figure = 'lean' in pose ? athlete(pose) : athleteFromFront(pose)
  const place =
    `translate(${hip.join(' ')})${turned ? ' rotate(90)' : ''}` + ` scale(${mirrored ? -scale : scale} ${scale})`
  return drawing(
    width,
    height,
    `<mask id="edge" maskUnits="userSpaceOnUse" x="0" y="0" width="${width}" height="${height}">` +
      `<g transform="${place}">${inOnePaint(figure, '#fff', 5)}${inOnePaint(figure, '#000', 3)}</g></mask>` +
      `<g transform="${place}" opacity=".22">${inOnePaint(figure, '#fff', 3)}</g>` +
      `<path d="M0 0h${width}v${height}H0z" fill="#fff" mask="url(#edge)"/>`,
  )
}
