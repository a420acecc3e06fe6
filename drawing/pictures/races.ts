/*
 * Maps the image paths of events, leaderboards, both marathons, jigsaw cards, sports meetings and
 * the fitness test to pictures. Many come in pairs for a state, such as a stage before and after
 * it is reached or a landmark locked and open, and small helpers keep the two alike in shape and
 * size. The animated ones are lists of frames from `heading` and `awake`, joined by `moving`. The
 * map of the city is built from plain markup in layers. Everything is drawn once, when the module
 * loads.
 */
import { bunting, hall } from '../festive'
import { figures } from '../figures'
import { duo, glyph, tile, type Paint } from '../icons'
import { medal, podium } from '../honours'
import { call, card, coin, pin, verdict } from '../marks'
import { PEOPLE } from '../people'
import { blueField, cutout, empty, scene } from '../scene'
import { box, disc, drawing, moving, nested, shape, type Picture } from '../svg'

/**
 * Spread into scenes after the pose and position, or handed whole to `empty`. The banner of the
 * fitness test takes its person straight from `PEOPLE`.
 */
const { zhe, man, gu, yuan, lu, ke, mu } = PEOPLE

/**
 * The three medals are kept in constants because two leaderboards use them under different paths.
 * Both paths hold the same object, so a change to it would show in both places.
 */
const first = medal(1)
const second = medal(2)
const third = medal(3)
/**
 * Grey for what the user can't use yet: `huigo.png`, `suo.png`, `lock.png` and `end.png`. Stages
 * and landmarks have greys of their own, so changing this one doesn't affect them.
 */
const RESTING = '#8a97b1'

/** The icon for a stage of an event, grey before the stage is reached and blue after it. */
const stage = (icon: string) => glyph(`${icon}-fill`, '#7c89a6')
/**
 * Passes no paint and so relies on the default of `glyph` for the blue. It appends `-fill` just as
 * `stage` does, so that only the colour changes when a page swaps the two.
 */
const reached = (icon: string) => glyph(`${icon}-fill`)

/** The button with which users move on to the next point of the map. */
const move = (color: string): Picture =>
  drawing(
    150,
    56,
    box(0, 0, 150, 56, color, { radius: 28 }) +
      nested(glyph('person-simple-run-bold', 'white', 32), 28, 12) +
      figures('GO', 98, 28, 36, '#fff'),
  )

/** The title over the campus map: a cup below pennants. The pennants move only once all landmarks are reached. */
const heading = (wind = 0) =>
  drawing(300, 92, bunting(300, 14, wind) + nested(glyph('trophy-fill', '#ffd233', 56), 122, 30))
/**
 * One frame of the lit hall, with the flag blown to one side by `wind`. The size equals that of
 * `centerLock.png`, so the animation can take the place of the locked hall without a jump in the
 * layout.
 */
const awake = (wind: number) => drawing(180, 152, hall({ lit: true, flag: wind }))

/** The map of the city, seen from above. The page `marathon/city` shows the places to reach along the river. */
const city = (): Picture => {
  // Returns markup for one layer of the map, not a finished picture. `fill="none"` is needed
  // because SVG would otherwise fill the area that a curve encloses with black.
  const line = (path: string, color: string, width: number) =>
    `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round"/>`
  // Each S command mirrors the control point before it, so the bends join without a corner. Both
  // ends lie outside the map, at x -30 and 400, which hides the round caps: with a width of 50
  // they reach 25 further, to -5 and 375. The places on the page follow this course, so a change
  // here means moving them as well.
  const river =
    'M-30 610C60 610 70 545 160 545S345 610 350 490S320 405 230 410S20 420 22 290S60 215 150 215S300 190 400 40'
  // Four straight roads in one path, as each M starts a new piece. They all begin and end 10 or
  // more beyond the map's edges, so no road seems to stop short.
  const roads = 'M-10 120L390 330M250 -10L120 780M-10 690L390 440M-10 400L180 -10'
  // Later layers cover earlier ones, so the order matters: land, parks, roads, river. The river is
  // drawn twice along the same curve, first white at 50 and then blue at 40, which leaves a white
  // bank of 5 on each side. As it comes after the roads, they seem to pass below the water.
  return drawing(
    375,
    768,
    box(0, 0, 375, 768, '#e4f5e6') +
      box(215, 215, 96, 84, '#bfe8c8', { radius: 24 }) +
      box(88, 300, 84, 60, '#bfe8c8', { radius: 20 }) +
      box(28, 28, 92, 66, '#bfe8c8', { radius: 20 }) +
      box(196, 610, 130, 96, '#bfe8c8', { radius: 28 }) +
      line(roads, '#ffffff', 8) +
      line(river, '#ffffff', 50) +
      line(river, '#8ad9f2', 40),
  )
}

/** A place on the campus map, in colour once the user has reached it, grey before. */
const landmark = (icon: string, paint: Paint) => tile(icon, paint, 64)
/**
 * The locked counterpart of `landmark`, with the same size of 64 so that a page can swap them in
 * place. It appends `-fill` itself, so both calls for a landmark take the same plain name, such as
 * `books`.
 */
const asleep = (icon: string) => coin(glyph(`${icon}-fill`, 'white', 34), '#aab6cd', 64)

/**
 * Pairs with `fail.png` in the table, which gives `verdict` a red cross in place of the green
 * check.
 */
const success = verdict('check-bold', '#0b8f70')

/**
 * The frames run -1, 0, 1, 0, so the step from the last back to the first is as small as the
 * others and the loop doesn't jerk. `topText.png` calls `heading` without wind and so equals the
 * middle frame. Overlays are centred by hand: the lock of 40 at x 70 leaves 70 on its other side
 * in a width of 180, and the three puzzle pieces run from 84 to 216 of 300. The three pins share
 * 36 by 41, so a landmark's state can change without moving its marker.
 */
export const races: Record<string, Picture> = {
  // Events
  '/static/game/start.png': stage('flag'),
  '/static/game/start-xz.png': reached('flag'),
  '/static/game/stop.png': stage('hourglass-medium'),
  '/static/game/stop-xz.png': reached('hourglass-medium'),
  '/static/game/game.png': stage('medal'),
  '/static/game/game-xz.png': reached('medal'),
  '/static/game/pdf.png': glyph('file-pdf-fill', '#d8322a', 32),
  '/static/game/docx.png': glyph('file-doc-fill', '#165fe8', 32),
  '/static/game/exls.png': glyph('file-xls-fill', '#0b8f70', 32),
  '/static/game/ppt.png': glyph('file-ppt-fill', '#f57a05', 32),
  '/static/game/close.png': glyph('x', 'soft', 22),
  '/static/image/reverse.png': glyph('caret-left', 'ink'),
  '/static/image/transmit.png': glyph('share-network', 'ink'),
  '/static/my/mygame/no-finished.png': empty('road', 'dusk', 'walk', zhe),
  '/static/onlineMarathon/match/edit-icon.png': glyph('pencil-simple-line', 'soft', 20),
  '/static/sign/calendar.png': glyph('calendar-blank', 'soft', 20),
  '/static/sign/refund.png': glyph('arrow-counter-clockwise', 'mint', 20),
  '/static/sign/notQuit.png': glyph('prohibit', 'soft', 20),
  '/static/sign/group.png': duo('flag-checkered', 'mint', 28),
  '/static/sign/pack.png': duo('t-shirt', 'coral', 28),
  '/static/sign/cancel.png': duo('x-circle', 'coral', 36),
  '/static/sign/moneyback.png': duo('hand-coins', 'sun', 36),

  // Places on leaderboards
  '/static/mararhon/collegeRanking/one.png': first,
  '/static/mararhon/collegeRanking/two.png': second,
  '/static/mararhon/collegeRanking/three.png': third,
  '/static/onlineMarathon/match/rank_one.png': first,
  '/static/onlineMarathon/match/rank_two.png': second,
  '/static/onlineMarathon/match/rank_three.png': third,
  '/static/mararhon/collegeRanking/sportingRanking.png': empty('track', 'dawn', 'lunge', man),

  // Marathon over the city's map
  '/static/mararhon/city.svg': city(),
  '/static/mararhon/blueGO.png': call('GO', '#165fe8', 84),
  '/static/mararhon/huigo.png': call('GO', RESTING, 84),
  '/static/mararhon/run.png': cutout(72, 92, '-34 -52 72 92', { pose: 'run', ...zhe }),
  '/static/mararhon/success.png': coin(glyph('check-bold', 'white', 18), '#0b8f70', 32),
  '/static/mararhon/suo.png': coin(glyph('lock-fill', 'white', 18), RESTING, 32),

  // Marathon over the campus
  '/static/mararhon/college/topText.png': heading(),
  '/static/mararhon/college/top.gif': moving([heading(-1), heading(0), heading(1), heading(0)]),
  '/static/mararhon/college/slogan.png': drawing(
    160,
    36,
    box(0, 0, 160, 36, '#0b49d8', { radius: 18 }) + figures('GO GO GO', 80, 18, 26, '#ffd233'),
  ),
  '/static/mararhon/college/centerLock.png': drawing(
    180,
    152,
    hall({ lit: false }) + nested(coin(glyph('lock-fill', 'white', 22), '#56627f', 40), 70, 96),
  ),
  '/static/mararhon/college/center.gif': moving([awake(-1), awake(0), awake(1), awake(0)]),
  '/static/mararhon/college/landmark1.png': landmark('books', 'blue'),
  '/static/mararhon/college/landmark1Lock.png': asleep('books'),
  '/static/mararhon/college/landmark2.png': landmark('flask', 'violet'),
  '/static/mararhon/college/landmark2Lock.png': asleep('flask'),
  '/static/mararhon/college/landmark3.png': landmark('court-basketball', 'coral'),
  '/static/mararhon/college/landmark3Lock.png': asleep('court-basketball'),
  '/static/mararhon/college/landmark4.png': landmark('fork-knife', 'sun'),
  '/static/mararhon/college/landmark4Lock.png': asleep('fork-knife'),
  '/static/mararhon/college/landmark5.png': landmark('tree', 'mint'),
  '/static/mararhon/college/landmark5Lock.png': asleep('tree'),
  '/static/mararhon/college/gostart.png': pin('flag-fill', '#0b8f70', 36, 41),
  '/static/mararhon/college/lock.png': pin('lock-fill', RESTING, 36, 41),
  '/static/mararhon/college/nolock.png': pin('check-fat-fill', '#165fe8', 36, 41),
  // The user's position on the map. The page shows the avatar in the white circle.
  '/static/mararhon/college/location.png': drawing(
    52,
    62,
    shape('M26 62C21 52 2 43 2 25A24 24 0 0 1 50 25C50 43 31 52 26 62Z', '#165fe8') + disc(26, 25, 20, '#fff'),
  ),
  '/static/mararhon/college/start.png': move('#165fe8'),
  '/static/mararhon/college/end.png': move(RESTING),
  '/static/mararhon/college/list.png': tile('ranking', 'sun', 48),
  '/static/mararhon/college/rules.png': tile('scroll', 'blue', 48),
  '/static/mararhon/college/killCC.png': card(343, 112, '#e9f2ff'),

  // Jigsaw cards
  '/static/puzzle/title.png': drawing(
    300,
    92,
    bunting(300, 14) +
      nested(glyph('puzzle-piece-fill', '#ffd233', 52), 84, 34) +
      nested(glyph('puzzle-piece-fill', '#ffffff', 52), 124, 28) +
      nested(glyph('puzzle-piece-fill', '#22cdf2', 52), 164, 34),
  ),
  '/static/puzzle/pt/002.png': scene({
    width: 270,
    height: 360,
    radius: 20,
    place: 'river',
    tone: 'spring',
    seed: 6,
    people: [{ pose: 'jog', x: 0.42, size: 0.44, ...yuan }],
  }),
  '/static/puzzle/rulesBg.png': drawing(
    300,
    420,
    box(0, 0, 300, 420, '#fff') + box(0, 0, 300, 64, '#165fe8') + bunting(300, 10),
    { radius: 24 },
  ),

  // Sports meetings
  '/static/sportsmeeting/rule.png': tile('scroll', 'blue', 48),
  '/static/sportsmeeting/list.png': tile('ranking', 'sun', 48),
  '/static/sportsmeeting/jiangtai.png': drawing(343, 110, podium(343, 110)),
  '/static/sportsmeeting/nomore.png': empty('track', 'day', 'stretch', ke),
  '/static/sportsmeeting/nomore1.png': empty('hills', 'day', 'stretch', gu),
  '/static/sportsmeeting/enrol.png': scene({
    width: 375,
    height: 140,
    place: 'track',
    tone: 'spring',
    seed: 9,
    people: [
      { pose: 'skip', x: 0.32, size: 0.8, ground: 0.92, ...yuan },
      { pose: 'skip', x: 0.52, size: 0.66, ground: 0.88, ...ke },
      { pose: 'jump', x: 0.72, size: 0.74, ground: 0.9, ...man },
    ],
  }),
  '/static/sportsmeeting/remove.png': glyph('x-circle', 'soft', 32),
  '/static/bbbb.png': scene({
    width: 300,
    height: 180,
    radius: 20,
    place: 'track',
    tone: 'dawn',
    seed: 12,
    people: [
      { pose: 'jump', x: 0.46, size: 0.76, ground: 0.86, ...man },
      { pose: 'jump', x: 0.7, size: 0.66, ground: 0.84, ...mu },
    ],
  }),
  '/static/biao.png': duo('timer', 'blue', 32),
  '/static/huo.png': duo('fire', 'coral', 32),
  '/static/webview/close.png': glyph('x', 'white'),
  '/static/webview/photo.png': glyph('camera-rotate', 'white', 26),
  '/static/webview/success.png': success,
  '/static/webview/fail.png': verdict('x-bold', '#d8322a'),

  // Fitness test
  '/static/AiEvaluation/banner.png': scene({
    width: 343,
    height: 180,
    place: 'hall',
    seed: 4,
    people: [{ pose: 'squat', x: 0.5, size: 0.8, ...PEOPLE.qing }],
  }),
  '/static/AiEvaluation/height.png': duo('ruler', 'blue'),
  '/static/AiEvaluation/weight.png': duo('scales', 'sun'),
  '/static/AiEvaluation/sex.png': duo('gender-intersex', 'violet'),
  '/static/AiEvaluation/pic.png': coin(glyph('check-bold', 'white', 16), '#0b8f70', 28),
  '/static/AiEvaluation/dialogBg.png': blueField(
    {
      width: 300,
      height: 150,
      bend: { x: 300, y: 270, radius: 90, lane: 24 },
      people: [{ pose: 'jump', x: 150, y: 136, size: 112, ...lu }],
    },
    24,
  ),
  '/static/AiEvaluation/1.png': tile('heartbeat', 'coral', 44),
  '/static/AiEvaluation/2.png': tile('barbell', 'blue', 44),
  '/static/AiEvaluation/3.png': tile('flower-lotus', 'violet', 44),
  '/static/AiEvaluation/4.png': tile('scales', 'mint', 44),
  '/static/AiEvaluation/5.png': tile('sneaker', 'sun', 44),
  '/static/AiEvaluation/6.png': tile('lightning', 'blue', 44),
}
