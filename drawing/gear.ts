import type { PoseName, Skeleton } from './athlete'
import { at, disc, PAINT, reach, round, type Point } from './svg'

const bicycle = (frame: string) =>
  '<g fill="none" stroke-linecap="round" stroke-linejoin="round">' +
  `<g stroke="${PAINT.ink}" stroke-width="2.6"><circle cx="-14" cy="40" r="16"/><circle cx="46" cy="40" r="16"/></g>` +
  `<path d="M-14 40L1 12L38 10L14 41ZM1 12L14 41M46 40L37 4h6" stroke="${frame}" stroke-width="3"/>` +
  `<path d="M-5 8h10" stroke="${PAINT.ink}" stroke-width="4"/></g>`

const basketball = ([x, y]: Point) =>
  `<g transform="translate(${at([x, y])})">${disc(0, 0, 6, '#f57a05')}` +
  '<path d="M-6 0H6M0 -6V6M-4.2 -4.2Q0 0 -4.2 4.2M4.2 -4.2Q0 0 4.2 4.2" stroke="#8a3d00" stroke-width=".8" fill="none"/></g>'

const football = ([x, y]: Point) =>
  `<g transform="translate(${at([x, y])})">${disc(0, 0, 5.4, '#fff')}` +
  `<path d="M0 -2.4L2.3 -.7L1.4 2H-1.4L-2.3 -.7Z" fill="${PAINT.ink}"/>` +
  `<circle r="5.4" fill="none" stroke="${PAINT.ink}" stroke-width=".7"/></g>`

function racket(hand: Point, angle: number) {
  const neck = reach(hand, angle, 13)
  const [x, y] = reach(hand, angle, 20)
  return (
    `<path d="M${at(hand)}L${at(neck)}" stroke="${PAINT.ink}" stroke-width="1.8"/>` +
    `<ellipse cx="${round(x)}" cy="${round(y)}" rx="5.4" ry="7.4" transform="rotate(${-angle} ${at([x, y])})" ` +
    `fill="#fff" fill-opacity=".55" stroke="${PAINT.coral}" stroke-width="1.6"/>`
  )
}

const plate = ([x, y]: Point) => disc(x, y, 11, PAINT.ink) + disc(x, y, 7.6, PAINT.blue) + disc(x, y, 2.2, '#fff')

const rope = (hand: Point) =>
  `<path d="M${at(hand)}C44 70 -40 70 -30 -6C-24 -66 30 -74 ${at(hand)}" fill="none" stroke="${PAINT.sun}" stroke-width="1.6"/>`

/** A parcel with a strip of tape and a label. */
const parcel = ([x, y]: Point) =>
  `<g transform="translate(${at([x, y])}) rotate(8)"><path d="M-7 -26H23V2H-7Z" fill="#e9b67c"/>` +
  '<path d="M23 -26V2H11V-26Z" fill="#c98f52" fill-opacity=".6"/><path d="M4 -26h7V2H4Z" fill="#fff3e0"/>' +
  '<path d="M-4 -8h6v6h-6Z" fill="#fff"/></g>'

/** The equipment for a pose, drawn behind the person or in front. */
export const GEAR: Partial<Record<PoseName, { behind?: boolean; draw: (body: Skeleton, paint: string) => string }>> = {
  ride: { behind: true, draw: (_, frame) => bicycle(frame) },
  carry: { draw: ({ nearArm: { hand } }) => parcel(hand) },
  dribble: { draw: ({ nearArm: { hand } }) => basketball([hand[0] + 2, hand[1] + 14]) },
  kick: { draw: ({ nearLeg: { toe } }) => football([toe[0] + 10, toe[1] - 6]) },
  smash: { draw: ({ nearArm: { hand } }) => racket(hand, 166) },
  lift: { draw: ({ nearArm: { hand } }) => plate([hand[0], hand[1] - 5]) },
  skip: { behind: true, draw: ({ nearArm: { hand } }) => rope(hand) },
}
