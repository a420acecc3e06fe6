/*
 * Draws a sample identity card and a sample face, together with the dashed outlines that help
 * users to photograph their own. The two sides of the card are kept as plain markup, so that
 * `photo` can frame them as they are or shifted, blurred or covered by glare. `aim` wraps paths in
 * one dashed white style. The table at the end ties the results to their image paths.
 */
import { avatar, glyph } from '../icons'
import { PEOPLE } from '../people'
import { box, disc, drawing, nested, shape, type Picture } from '../svg'

/**
 * The numbers 158 and 100 are also written out in `ground`, in the backdrop of `cut.png` and, less
 * a margin, in `cardEdge`, so a new size must be set there too.
 */
const CARD = { width: 158, height: 100 }
const PRINT = '#7f93bd'

/** Lines that stand for printed text: x, y and length of each. */
const lines = (...rows: [x: number, y: number, length: number][]) =>
  rows.map(([x, y, length]) => box(x, y, length, 5, PRINT, { radius: 2.5 })).join('')

/**
 * Background of both sides. The rings are centred at y 116, below the card's edge at 100, so just
 * their upper arcs show.
 */
const ground =
  box(0, 0, 158, 100, '#e3effd') +
  '<g fill="none" stroke="#d3e5fb" stroke-width="9"><circle cx="150" cy="116" r="42"/><circle cx="150" cy="116" r="62"/><circle cx="150" cy="116" r="82"/></g>'

/**
 * The printed lines beside the portrait must end before x 102, where it begins. The longest runs
 * from 12 to 88.
 */
const front =
  ground +
  lines([12, 14, 34], [12, 27, 20], [40, 27, 26], [12, 40, 56], [12, 53, 76], [12, 63, 50]) +
  box(12, 82, 112, 7, '#4a5f8a', { radius: 3.5 }) +
  nested(avatar({ ...PEOPLE.yue, backdrop: '#f7fbff' }, 46), 102, 16)

/**
 * The emblem covers 12 to 44 both ways, so the text starts either right of it, at 58, or below it,
 * at 66.
 */
const back =
  ground +
  disc(28, 28, 16, '#e5352b') +
  nested(glyph('star-fill', 'sun', 18), 19, 18.5) +
  lines([58, 17, 78], [54, 66, 70], [54, 82, 84], [20, 66, 26], [20, 82, 26]) +
  box(58, 29, 86, 8, '#4a5f8a', { radius: 4 })

const photo = (content: string) => drawing(CARD.width, CARD.height, content, { radius: 8 })

/** A dashed outline over the camera's picture, to help the user aim. */
const aim = (width: number, height: number, ...paths: string[]) =>
  drawing(
    width,
    height,
    `<g fill="none" stroke="#fff" stroke-width="1.4" stroke-linecap="round" stroke-dasharray="5 4">${paths.join('')}</g>`,
  )
/**
 * Inset by 1 on each side. Half of the 1.4 stroke lies outside the path, which leaves 0.3 before
 * the edge, so the line isn't cut.
 */
const cardEdge = '<rect x="1" y="1" width="156" height="98" rx="7"/>'

/** The sample user 许青禾, seen from the front. */
const inFront =
  disc(100, 34, 19, '#17204a') +
  shape('M40 200C40 162 66 148 100 148S160 162 160 200Z', '#12b590') +
  shape('M86 118h28v32a14 12 0 0 1-28 0Z', '#c98a5f') +
  shape('M64 92C64 60 78 42 100 42S136 60 136 92C136 118 118 138 100 138S64 118 64 92Z', '#e8a97e') +
  shape(
    'M62 100C56 62 72 38 100 38S144 62 138 100C134 84 128 74 118 68C104 76 80 78 70 74C66 82 64 90 62 100Z',
    '#17204a',
  )

/**
 * In `cut.png` the card is moved by 34 and 22, so that much of its right and bottom falls outside
 * the frame. `blurred.png` has a sharp `ground` beneath, as the blur makes the card's edges
 * see-through. The glare is solid white up to 0.3 of its radius, about 19 of 62, and then fades
 * out.
 */
export const identity: Record<string, Picture> = {
  '/static/new-login/man.png': avatar(PEOPLE.yue, 72),
  '/static/new-login/woman.png': avatar(PEOPLE.man, 72),

  // Both sides of an identity card, and how not to photograph it
  '/static/my/card/front.png': photo(front),
  '/static/my/card/back.png': photo(back),
  '/static/my/card/cut.png': photo(`${box(0, 0, 158, 100, '#8b97ad')}<g transform="translate(34 22)">${front}</g>`),
  '/static/my/card/blurred.png': photo(
    `${ground}<filter id="blur"><feGaussianBlur stdDeviation="2.6"/></filter><g filter="url(#blur)">${front}</g>`,
  ),
  '/static/my/card/glaring.png': photo(
    '<radialGradient id="light"><stop offset=".3" stop-color="#fff"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>' +
      front +
      disc(96, 38, 62, 'url(#light)'),
  ),

  '/static/my/card/aim-front.svg': aim(
    CARD.width,
    CARD.height,
    cardEdge,
    '<circle cx="124" cy="36" r="11"/><path d="M102 70c1-14 10-20 22-20s21 6 22 20"/>',
  ),
  '/static/my/card/aim-back.svg': aim(CARD.width, CARD.height, cardEdge, '<circle cx="27" cy="27" r="15"/>'),
  '/static/my/face/aim.svg': aim(
    200,
    260,
    '<path d="M100 12c44 0 68 32 68 80 0 52-30 100-68 100S32 144 32 92c0-48 24-80 68-80Z"/><path d="M8 258c6-34 30-48 56-54M192 258c-6-34-30-48-56-54"/>',
  ),
  '/static/my/face/face.png': drawing(
    200,
    200,
    box(0, 0, 200, 200, '#dcebff') +
      inFront +
      '<path d="M12 44V24A12 12 0 0 1 24 12H44M156 12H176A12 12 0 0 1 188 24V44M188 156V176A12 12 0 0 1 176 188H156M44 188H24A12 12 0 0 1 12 176V156" fill="none" stroke="#165fe8" stroke-width="5" stroke-linecap="round"/>',
    { radius: 24 },
  ),
}
