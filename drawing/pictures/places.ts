/*
 * Maps the image paths of venues, reservations, the merchant's desk, instructors, the sports map,
 * organisations and routes to pictures. Most entries call a shared helper directly. The markers of
 * the map are generated instead: `SPOTS` lists icon and colour, `spot` draws one marker, and
 * `spots` gives each its numbered path before it is spread into the final table. All of this runs
 * once, when the module loads, so the helpers must stand above the tables that call them.
 */
import { duo, glyph, tile } from '../icons'
import { card, coin, swatch } from '../marks'
import { PEOPLE } from '../people'
import { empty, scene, type Scene } from '../scene'
import { disc, drawing, shape, type Picture } from '../svg'

/**
 * Each is spread into a scene after the pose and position, or handed whole to `empty`.
 */
const { zhe, yue, zhou, ke, mu, he } = PEOPLE

/** The picture of a venue without a photo. At the head of its page, it fills the width. */
const venue = (description: Scene) => scene({ width: 375, height: 200, ...description })

/** The marker of a place on the sports map, small as there are many. */
const spot = (icon: string, color: string) => coin(coin(glyph(`${icon}-fill`, 'white', 11), color, 17), '#fff', 20)

/**
 * The position in this list decides the file name: the row at index 0 becomes `1.png`, the last
 * one, at index 18, becomes `19.png`. The `undefined` at index 4 keeps number 5 free, so that
 * `soccer-ball` stays `6.png`. Add new rows at the end, since a row put in or taken out further up
 * would give every later marker the wrong icon. Icon names stand without `-fill`, which `spot`
 * appends.
 */
const SPOTS = [
  ['park', '#0b8f70'],
  ['barbell', '#165fe8'],
  ['court-basketball', '#f57a05'],
  ['swimming-pool', '#0b8fb8'],
  undefined,
  ['soccer-ball', '#0b8f70'],
  ['racquet', '#7a5bff'],
  ['ping-pong', '#e5352b'],
  ['sneaker-move', '#d8322a'],
  ['bicycle', '#165fe8'],
  ['mountains', '#0b8f70'],
  ['ticket', '#f57a05'],
  ['chalkboard-teacher', '#7a5bff'],
  ['tennis-ball', '#0b8f70'],
  ['volleyball', '#f57a05'],
  ['golf', '#0b8f70'],
  ['first-aid-kit', '#e5352b'],
  ['toilet', '#56627f'],
  ['drop', '#0b8fb8'],
] as const

/**
 * An empty array makes `flatMap` drop the free row while `index` still counts it. Filtering the
 * list first would close the gap and shift the numbers after it. The row `['park', '#0b8f70']`
 * ends as `/static/fitnessInstructor/markers/1.png`, drawn with the icon `park-fill`.
 */
const spots = Object.fromEntries(
  SPOTS.flatMap((row, index) =>
    row ? [[`/static/fitnessInstructor/markers/${index + 1}.png`, spot(row[0], row[1])]] : [],
  ),
)

/** The compass never turns, as north is always at the top of the map. */
const compass = drawing(
  40,
  40,
  disc(20, 20, 20, '#fff') + shape('M20 8L25 20H15Z', '#e5352b') + shape('M20 32L25 20H15Z', '#c3cde0'),
)

/**
 * `venue` supplies 375 by 200 and spreads the description after it, so an entry could still set
 * its own size. `marks.png` uses `spot` too and so matches the numbered markers: a coloured coin
 * of 17 on a white one of 20. The two halves of the compass needle meet at y 20, the centre of the
 * disc, and are 12 long each.
 */
export const places: Record<string, Picture> = {
  // Venues
  '/static/venue/gym.png': venue({
    place: 'room',
    seed: 3,
    people: [{ pose: 'squat', x: 0.6, size: 0.66, ground: 0.92, ...yue }],
  }),
  '/static/venue/gymnasium.png': venue({
    place: 'court',
    seed: 5,
    people: [{ pose: 'shoot', x: 0.56, size: 0.68, ground: 0.94, ...ke }],
  }),
  '/static/venue/path.png': venue({
    place: 'hills',
    tone: 'spring',
    seed: 8,
    people: [{ pose: 'walk', size: 0.62, ground: 0.94, ...zhou }],
  }),
  '/static/venue/venue.png': venue({ place: 'track', seed: 9, people: [{ pose: 'sprint', size: 0.66, ...zhe }] }),
  '/static/venue/activity.png': tile('calendar-star', 'sun', 88),
  '/static/venue/paid.png': tile('seal-check', 'mint', 72),
  '/static/venue/banner.png': card(375, 812, '#d3e3fd', '#e3edfd', 0),
  '/static/venue/all.png': coin(duo('squares-four', 'blue', 36), '#e9f2ff', 64),
  '/static/venue/venue11.png': glyph('minus-circle', 'blue', 28),
  '/static/venue/venue12.png': glyph('plus-circle', 'blue', 28),
  '/static/venue/venue19.png': swatch('#e9f2ff', '#428ffc'),
  '/static/venue/venue20.png': swatch('#165fe8', '#165fe8'),
  '/static/venue/venue21.png': swatch('#dfe5ef', '#c3cde0'),

  // Reservations and doors
  '/static/reserve/access.png': tile('scan-smiley', 'blue', 44),
  '/static/reserve/identity.png': tile('qr-code', 'mint', 44),
  '/static/reserve/identitys.png': tile('identification-card', 'blue', 44),
  '/static/reserve/door.png': coin(duo('door-open', 'sun', 120), '#e9f2ff', 240),
  '/static/reserve/mask.png': empty('room', 'day', 'walk', he, 3),

  // Merchant's desk
  '/static/merchant/all.png': duo('receipt'),
  '/static/merchant/pending.png': duo('wallet', 'sun'),
  '/static/merchant/tobeused.png': duo('ticket', 'mint'),
  '/static/merchant/used.png': duo('seal-check', 'violet'),
  '/static/merchant/refund.png': duo('hand-coins', 'coral'),
  '/static/merchant/waitPayment.png': tile('hourglass-medium', 'sun', 56),

  // Instructors
  '/static/fitnessInstructor/bg.png': empty('court', 'day', 'stretch', he),
  '/static/fitnessInstructor/bg2.png': empty('room', 'day', 'lunge', yue),
  '/static/fitnessInstructor/time.png': duo('clock', 'blue', 22),
  '/static/fitnessInstructor/map.png': duo('map-pin', 'coral', 22),
  '/static/fitnessInstructor/code.png': duo('qr-code', 'blue', 24),
  '/static/fitnessInstructor/tel.png': duo('phone', 'mint', 24),
  '/static/fitnessInstructor/closes.png': duo('x-circle', 'coral', 24),
  '/static/fitnessInstructor/complete.png': glyph('check-circle-fill', 'mint', 20),

  // Sports map
  ...spots,
  '/static/fitnessInstructor/marks.png': spot('map-pin', '#e5352b'),
  '/static/fitnessInstructor/compass.png': compass,
  '/static/fitnessInstructor/icon.png': coin(glyph('court-basketball', 'blue', 22), '#e9f2ff', 40),
  '/static/fitnessInstructor/gps.png': glyph('map-pin', 'soft', 16),

  // Organisations, and stations where people have their fitness measured
  '/static/organization/organization.png': scene({
    width: 343,
    height: 180,
    place: 'court',
    tone: 'spring',
    seed: 4,
    people: [
      { pose: 'walk', x: 0.42, size: 0.62, ground: 0.92, ...mu },
      { pose: 'stretch', x: 0.6, size: 0.66, ground: 0.94, ...he },
    ],
  }),
  '/static/monitoring/top.png': scene({
    width: 343,
    height: 120,
    place: 'room',
    seed: 6,
    people: [{ pose: 'stretch', x: 0.7, size: 0.8, ground: 0.95, ...yue }],
  }),

  // Routes
  '/static/SportsRoute/nomore.png': empty('river', 'spring', 'jog', mu, 5),
}
