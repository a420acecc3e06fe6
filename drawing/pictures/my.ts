/*
 * Maps the image paths of the user's own pages to pictures: menu icons, empty lists, success
 * messages, sport records, medals, orders, albums and chat. Most entries are direct calls to
 * shared helpers, with a paint and a size where the helper's defaults don't suit. `label` and
 * `orderHead` exist because the three order states need the same shape with a different colour or
 * person. The table is built once, when the module loads, and is then spread into `PICTURES`.
 * Other tables also hold paths below `/static/my/`, so a new path here must not repeat one of
 * theirs.
 */
import { blueField, empty, scene, type Field } from '../scene'
import { duo, glyph, goods, tile } from '../icons'
import { wreath } from '../honours'
import { coin, done, slot } from '../marks'
import { PEOPLE } from '../people'
import { box, drawing, type Picture } from '../svg'

/**
 * People reach the pictures in two ways. `empty` takes the whole person as an argument, next to
 * the name of the pose. Scenes, `done` and `blueField` take a list, into which the person is
 * spread after the pose and position, so a field of the same name in the person would win over the
 * one written in the entry.
 */
const { zhe, man, ye, qing, gu, lu, mu, he } = PEOPLE

/** The leaning label behind the text for an order's state. */
const label = (fill: string): Picture =>
  drawing(84, 26, `<g transform="translate(5.5) skewX(-12)">${box(0, 0, 78, 26, fill, { radius: 6 })}</g>`)

/**
 * Head of an order's page. Size and bend are fixed here, so the head keeps its shape when the
 * state of the order changes and just the people differ. An empty list gives the plain field, as
 * for state 0. The parameter takes its type from `Field`, so it follows changes to that type.
 */
const orderHead = (people: Field['people']) =>
  blueField({ width: 375, height: 160, bend: { x: 400, y: 290, radius: 110, lane: 26 }, people })

/**
 * For orders, the digit at the end of `online_status_` and `online_detail_bg_` is the same state,
 * so a new state needs an entry in both groups. A label is 78 wide and 26 high. Its slant moves
 * the lower edge left by 26 × tan 12°, about 5.5, and the shift of 5.5 brings it back inside, with
 * the right end at 83.5 of 84. In `failed.png` the icon of 96 is centred: 36 + 96 + 36 is 168, and
 * 15 + 96 + 15 is 126.
 */
export const my: Record<string, Picture> = {
  // The tab "My". Its head is blue, so the icons there are white. The yellow medal also fits white pages.
  '/static/my/0.png': glyph('medal-fill', 'sun', 18),
  '/static/my/xingbie.png': glyph('gender-male-bold', 'white', 18),
  '/static/my/her.png': glyph('gender-female-bold', 'white', 18),
  '/static/my/set.png': glyph('gear', 'white'),
  '/static/my/erweima.png': glyph('scan', 'white'),
  '/static/my/right3.png': glyph('caret-right-bold', 'white', 14),
  '/static/my/xiaoxi.png': glyph('chat-circle-dots', 'ink'),
  '/static/my/my1.png': duo('medal', 'sun'),
  '/static/my/my2.png': duo('flag-checkered', 'mint'),
  '/static/my/my5.png': duo('images-square'),
  '/static/my/my4.png': duo('certificate', 'coral'),
  '/static/my/my6.png': duo('receipt'),
  '/static/my/my7.png': duo('graduation-cap', 'violet'),
  '/static/my/volunteers.png': duo('hand-heart', 'coral'),
  '/static/my/gameTong.png': duo('ticket', 'sun'),
  '/static/my/cabinet.png': duo('lockers', 'mint'),
  '/static/my/merchant.png': duo('storefront', 'coral'),
  '/static/my/reserve.png': duo('calendar-check', 'sun'),
  '/static/my/robot.png': duo('robot', 'violet'),
  '/static/my/instructor.png': duo('chalkboard-teacher', 'mint'),
  '/static/my/player.png': duo('headset', 'coral'),
  '/static/my/workbench.png': duo('briefcase', 'sun'),
  '/static/my/baomingka.png': glyph('identification-card'),
  '/static/my/opinion.png': glyph('chat-centered-text'),
  '/static/my/phone.png': glyph('headset'),
  '/static/my/abc.png': glyph('question'),

  // Empty lists
  '/static/my/none.png': empty('hills', 'day', 'stretch', gu),
  // Shown if loading has failed, so that it doesn't look like an empty list.
  '/static/my/failed.png': drawing(
    168,
    126,
    `<g transform="translate(36 15)">${duo('cloud-warning', 'blue', 96).svg}</g>`,
  ),
  '/static/my/empty.png': empty('track', 'day', 'stretch', mu),
  '/static/my/wudongtai.png': scene({
    width: 184,
    height: 222,
    radius: 20,
    place: 'river',
    tone: 'dawn',
    seed: 2,
    people: [{ pose: 'walk', x: 0.44, size: 0.5, ground: 0.93, ...ye }],
  }),
  '/static/my/myPlan.png': empty('hills', 'spring', 'walk', ye),
  '/static/my/shoucang.png': empty('river', 'dusk', 'jog', lu, 3),
  '/static/noData.png': empty('road', 'day', 'walk', he),

  // Shown for a moment after something has worked
  '/static/my/over.png': done({ place: 'track', seed: 9, people: [{ pose: 'jump', ...qing }] }),
  '/static/my/changePassWord/over.png': done({ place: 'hills', seed: 4, people: [{ pose: 'jump', ...man }] }),
  '/static/my/success.png': done({ place: 'track', tone: 'spring', seed: 12, people: [{ pose: 'jump', ...he }] }),

  // Sport records and health
  '/static/my/share.png': glyph('share-network', 'ink'),
  '/static/my/aiSport.png': tile('scan-smiley', 'violet', 40),
  '/static/my/run.png': tile('person-simple-run', 'coral', 40),
  '/static/my/onFoot.png': tile('person-simple-hike', 'mint', 40),
  '/static/my/ride.png': tile('person-simple-bike', 'sun', 40),
  '/static/my/tim.png': glyph('clock', 'soft', 18),
  '/static/my/fire.png': glyph('fire', 'soft', 18),
  '/static/my/mysport/dist.png': duo('path', 'mint', 24),
  '/static/my/mysport/time.png': duo('timer', 'blue', 24),
  '/static/my/mysport/speed.png': duo('gauge', 'coral', 24),
  '/static/my/shape.png': glyph('chart-line-up', 'blue', 20),
  '/static/my/healthData/buxing.png': duo('sneaker-move', 'mint'),
  '/static/my/healthData/wendu.png': duo('thermometer', 'coral'),
  '/static/my/healthData/shuju.png': duo('wind', 'blue'),
  '/static/my/healthData/fei.png': duo('drop', 'coral'),
  '/static/my/healthData/heartPulse.png': duo('heartbeat', 'coral'),
  '/static/my/healthData/aixin.png': duo('heart', 'violet'),

  // The head of a poster. Its text is in the middle.
  '/static/my/posterHead.png': scene({
    width: 335,
    height: 400,
    place: 'hills',
    tone: 'day',
    seed: 5,
    calm: '#7cc8ff',
    people: [{ pose: 'run', x: 0.86, size: 0.2, ground: 0.245, ...qing }],
  }),

  // Medals and calories
  '/static/my/trophy.png': glyph('trophy-fill', '#ffd233', 64),
  '/static/my/xing.png': wreath(92),
  '/static/my/ji.png': blueField({
    width: 375,
    height: 220,
    bend: { x: 390, y: 350, radius: 120, lane: 26 },
    people: [{ pose: 'jump', x: 290, y: 204, size: 104, ...zhe }],
  }),

  // Orders
  '/static/my/myOrder/online_status_0.png': label('#e6ecf6'),
  '/static/my/myOrder/online_status_1.png': label('#e9f2ff'),
  '/static/my/myOrder/online_status_2.png': label('#fff0cc'),
  '/static/my/myOrder/online_detail_bg_0.png': orderHead([]),
  '/static/my/myOrder/online_detail_bg_1.png': orderHead([{ pose: 'jump', x: 300, y: 148, size: 92, ...qing }]),
  '/static/my/myOrder/online_detail_bg_2.png': orderHead([{ pose: 'walk', x: 300, y: 148, size: 92, ...qing }]),
  '/static/my/star1.png': glyph('star-fill', 'sun', 20),

  // Albums
  '/static/my/collect.png': goods('star', 'sun'),
  '/static/my/entire.png': goods('images', 'blue'),
  '/static/myphoto/share.png': glyph('share-fat', 'ink'),
  '/static/myphoto/collection.png': glyph('star', 'ink'),
  '/static/myphoto/del.png': glyph('trash', 'ink'),
  '/static/myphoto/delete.png': coin(glyph('minus-bold', 'white', 14), '#e5352b', 22),
  '/static/myphoto/navigation.png': glyph('map-pin', 'soft', 18),
  '/static/myphoto/temperature.png': glyph('thermometer-simple', 'soft', 18),

  // Chat
  '/static/my/group.png': glyph('users-three', 'ink'),
  '/static/my/emoj.png': glyph('smiley', 'soft', 28),
  '/static/my/photo.png': slot('video-camera'),
}
