import { EXERCISES } from './exercises'
import { firstPostureOf, figureAt, middleOf } from './movement'
import { drawing, type Picture } from './svg'

/**
 * By file: the exercise whose first posture the picture shows. The user takes up that posture before the camera counts.
 */
export const OUTLINES: Record<string, string> = {
  'people.png': 'jump6',
  'people2.png': 'jump3',
  'people4.png': 'jump5',
  'p4.png': 'shoulderKnee3',
  'bi.png': 'oneLeg',
  '4115.png': 'hand',
  'people6.png': 'abdominalRoll',
  'lying.png': 'alternateLeg',
  'people5.png': 'support',
  '4113.png': 'shoulder',
  'people7.png': 'sittingForward',
  'sideBrace.png': 'sideBrace',
}

/**
 * Sizes for a phone that stands upright. `scale`: px for one unit of the figure, which is 112 units high. `ground`: y
 * of the floor, in px.
 */
const UPRIGHT = { width: 400, height: 620, scale: 4.4, ground: 580 }
/**
 * Sizes for a phone that lies on its side. The outline is turned: its top points to the right, and `ground` is the x of
 * the floor.
 */
const ON_ITS_SIDE = { width: 425, height: 740, scale: 5.6, ground: 90 }

const inOnePaint = (figure: string, paint: string, swell: number) =>
  `<g stroke="${paint}" stroke-width="${swell}" stroke-linejoin="round">` +
  `${figure.replace(/(fill|stroke)="(?!none)[^"]*"/g, `$1="${paint}"`)}</g>`

/** The white outline of a person in the first posture of an exercise. */
export function outline(name: string): Picture {
  const begins = firstPostureOf(EXERCISES[name]!)
  const figure = figureAt(begins, 0)
  const lies = begins.onSide || begins.propped
  const { width, height, scale, ground } = lies ? ON_ITS_SIDE : UPRIGHT
  const place =
    (lies ? `translate(${ground} ${height / 2}) rotate(90)` : `translate(${width / 2} ${ground})`) +
    ` scale(${scale}) translate(${-middleOf(begins)})`
  return drawing(
    width,
    height,
    `<mask id="edge" maskUnits="userSpaceOnUse" x="0" y="0" width="${width}" height="${height}">` +
      `<g transform="${place}">${inOnePaint(figure, '#fff', 5)}${inOnePaint(figure, '#000', 3)}</g></mask>` +
      `<g transform="${place}" opacity=".22">${inOnePaint(figure, '#fff', 3)}</g>` +
      `<path d="M0 0h${width}v${height}H0z" fill="#fff" mask="url(#edge)"/>`,
  )
}
