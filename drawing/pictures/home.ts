/*
 * Maps the image paths of the tab bar, the home page, the messages and the discover page to drawn
 * pictures. The whole table is built when the module loads, by handing icon names, colours and
 * sizes to the shared drawing helpers. `placeNumber` puts a ranking number at 8, 10, the middle of
 * its 16 by 20 area. The finished table is spread into `PICTURES`, where a later table with the
 * same path would win.
 */
import { glyph, tile } from '../icons'
import { figures } from '../figures'
import { medal } from '../honours'
import { card, coin } from '../marks'
import { PEOPLE } from '../people'
import { cutout } from '../scene'
import { drawing, type Picture } from '../svg'

/**
 * Both are spread into the description of a cutout. For `stayIn-bg.png`, `band` and `joints`
 * follow the spread of `ye`, so they replace fields of the same name that come with the person.
 */
const { zhe, ye } = PEOPLE

/** The number of a place in a short ranking. */
const placeNumber = (number: string): Picture => drawing(16, 20, figures(number, 8, 10, 28, '#165fe8'))

/**
 * The numbers in these paths need care. In the tab bar, a trailing 1 marks the unselected icon:
 * `index1.png` is the soft outline and `index.png` the filled blue one. In the ranking, the files
 * count from 0 but `medal` counts from 1, so `0.png` is `medal(1)`. The last two digits of
 * `#0e1c3fbd` are its opacity: bd is 189 of 255, so about a quarter of what lies beneath shows
 * through.
 */
export const home: Record<string, Picture> = {
  // Tab bar: each tab unselected, and selected
  '/static/new/index1.png': glyph('house', 'soft', 26),
  '/static/new/index.png': glyph('house-fill', 'blue', 26),
  '/static/new/quan1.png': glyph('compass', 'soft', 26),
  '/static/new/quan.png': glyph('compass-fill', 'blue', 26),
  '/static/new/AI.png': coin(glyph('sneaker-move-fill', 'white', 28), '#165fe8'),
  '/static/new/jing1.png': glyph('planet', 'soft', 26),
  '/static/new/jing.png': glyph('planet-fill', 'blue', 26),
  '/static/new/my1.png': glyph('user-circle', 'soft', 26),
  '/static/new/my.png': glyph('user-circle-fill', 'blue', 26),

  // Home
  '/static/index/bell-icon.png': glyph('bell', 'ink', 26),
  '/static/index/notice-icon.png': glyph('megaphone-simple-fill', 'blue', 20),
  '/static/index/saishitong.png': tile('medal', 'sun'),
  '/static/index/tiyushangcheng.png': tile('sneaker-move', 'coral'),
  '/static/index/tiyuzuzhi.png': tile('flag-pennant', 'mint'),
  '/static/index/tiyuchangdi.png': tile('court-basketball', 'blue'),
  '/static/index/aitice.png': tile('heartbeat', 'violet'),
  '/static/index/tiyuluxian.png': tile('path', 'mint'),
  '/static/index/aiyunjianshengfang.png': tile('barbell', 'violet'),
  '/static/index/yuezhan.png': tile('boxing-glove', 'coral'),
  '/static/index/zhihuiditu.png': tile('map-trifold', 'blue'),
  '/static/index/zhidaoyuan.png': tile('chalkboard-teacher', 'sun'),
  '/static/index/stayIn-bg.png': cutout(82, 84, '-26 -44 74 78', {
    pose: 'squat',
    ...ye,
    band: '#ffd233',
    joints: true,
  }),
  '/static/index/marathon-bg.png': cutout(82, 84, '-34 -51 76 104', { pose: 'jog', ...zhe }),
  '/static/index/ranking-number-1.png': placeNumber('1'),
  '/static/index/ranking-number-2.png': placeNumber('2'),
  '/static/index/ranking-number-3.png': placeNumber('3'),
  '/static/index/ranking-bg-1.png': card(221, 236, '#fff3cf'),
  '/static/index/ranking-bg-2.png': card(221, 236, '#e9f2ff'),
  '/static/index/ranking-bg-3.png': card(221, 236, '#dff7f0'),

  // Messages
  '/static/indexMsg/focus.png': tile('user-plus', 'blue', 44),
  '/static/indexMsg/fans.png': tile('users-three', 'coral', 44),
  '/static/indexMsg/notice.png': tile('bell-ringing', 'sun', 44),
  '/static/indexMsg/dynamic.png': tile('planet', 'mint', 44),

  // Discover
  '/static/new/xiao.png': glyph('bell', 'ink', 28),
  '/static/select/jihua.png': tile('calendar-check', 'sun', 40),
  '/static/select/kecheng.png': tile('graduation-cap', 'violet', 40),
  '/static/select/tuan.png': tile('users-three', 'mint', 40),
  '/static/select/pk.png': tile('sword', 'coral', 40),
  '/static/image/videoplayicon.png': coin(glyph('play-fill', 'white', 16), '#0e1c3fbd', 32),

  // The first three places of a ranking
  '/static/image/0.png': medal(1),
  '/static/image/1.png': medal(2),
  '/static/image/2.png': medal(3),
}
