import { avatar, duo, glyph, tile } from '../icons'
import { call, coin } from '../marks'
import { GUEST, PEOPLE } from '../people'
import { figure, scene } from '../scene'
import { drawing, type Picture } from '../svg'

const { zhe, man, ye, ke } = PEOPLE
const like = glyph('heart', 'soft')
const liked = glyph('heart-fill', 'red')
const comment = glyph('chat-circle', 'soft')
const back = glyph('caret-left', 'ink')
const more = glyph('dots-three', 'ink')

export const social: Record<string, Picture> = {
  // Posts
  '/static/new/dianzan.png': like,
  '/static/new/dianzan1.png': liked,
  '/static/new/ping.png': comment,
  '/static/new/xing.png': glyph('star', 'soft'),
  '/static/social/heart.png': like,
  '/static/social/heart-xz.png': liked,
  '/static/social/heartred.png': liked,
  '/static/social/zan.png': glyph('thumbs-up', 'soft'),
  '/static/social/comments.png': comment,
  '/static/social/collection.png': glyph('star', 'soft'),
  '/static/social/collectionnew.png': glyph('star-fill', 'sun'),
  '/static/social/detail/more.png': more,
  '/static/social/detail/topic.png': glyph('hash'),
  '/static/social/found/back.png': back,
  '/static/social/add.png': coin(glyph('plus-bold', 'white', 30), '#165fe8', 75),
  '/static/social/add/close.png': glyph('x', 'ink', 20),
  '/static/social/run.png': drawing(84, 102, figure(38, 98, 98, { pose: 'run', ...man })),
  '/static/social/pic1.png': scene({
    place: 'river',
    tone: 'dawn',
    seed: 2,
    people: [{ pose: 'jog', x: 0.44, ...ye }],
  }),
  '/static/social/pic2.png': scene({ place: 'track', seed: 9, people: [{ pose: 'sprint', ...zhe }] }),
  '/static/social/pic3.png': scene({ place: 'hills', tone: 'spring', seed: 14 }),
  '/static/image/back.png': back,
  '/static/image/page02.png': more,
  '/static/image/page08.png': like,
  '/static/image/page10.png': comment,
  '/static/image/page11.png': glyph('x', 'soft', 22),

  // Faces
  '/static/head.png': avatar(GUEST, 56),
  '/static/game/head.png': avatar(GUEST, 56),
  '/static/my/noneAvatar.png': avatar(GUEST, 56),

  // Communities
  '/static/community/team.png': scene({
    width: 375,
    height: 204,
    place: 'hills',
    tone: 'spring',
    seed: 12,
    people: [
      { pose: 'lunge', x: 0.36, size: 0.52, ground: 0.82, ...zhe },
      { pose: 'stretch', x: 0.53, size: 0.56, ground: 0.84, ...man },
      { pose: 'jump', x: 0.71, size: 0.54, ground: 0.82, ...ke },
      { pose: 'stretch', x: 0.86, size: 0.54, ground: 0.83, ...ye },
    ],
  }),
  '/static/community/banner.png': scene({
    width: 343,
    height: 112,
    place: 'river',
    tone: 'dawn',
    seed: 4,
    people: [
      { pose: 'jog', x: 0.2, size: 0.66, ground: 0.93, ...man },
      { pose: 'run', x: 0.42, size: 0.68, ground: 0.95, ...zhe },
      { pose: 'jog', x: 0.62, size: 0.64, ground: 0.93, ...ye },
      { pose: 'ride', x: 0.84, size: 0.62, ground: 0.94, ...ke },
    ],
  }),
  '/static/new/123.png': glyph('map-pin-fill', 'blue', 20),
  '/static/community/list.png': tile('ranking', 'sun'),
  '/static/community/community.png': tile('users-three', 'mint'),
  '/static/community/upload.png': glyph('camera-plus', 'soft', 32),
  '/static/community/set.png': glyph('gear-six', 'white'),
  '/static/community/location.png': glyph('map-pin', 'blue', 20),
  '/static/community/time.png': duo('clock', 'blue', 22),
  '/static/community/map.png': duo('map-pin', 'coral', 22),
  '/static/community/activelist.png': duo('sneaker-move', 'mint', 22),
  '/static/community/deadline.png': duo('hourglass-medium', 'sun', 22),
  '/static/community/fee.png': duo('coins', 'sun', 22),
  '/static/community/founder.png': duo('flag-pennant', 'sun', 22),
  '/static/community/child.png': duo('users-three', 'violet', 22),
  '/static/sport/jiang.png': tile('trophy', 'sun'),
  '/static/sport/ren.png': tile('users-three', 'mint'),
  '/static/sport/screening.png': glyph('funnel-simple', 'soft', 18),

  // Challenges
  '/static/sport/saixuan.png': glyph('funnel-simple', 'soft', 18),
  '/static/sport/pkicon.png': call('PK', '#ff5d4d', 52),
  '/static/sport/pkhead00.png': coin(glyph('question-bold', 'blue', 28), '#e9f2ff', 56),
  '/static/account/personal.png': tile('user', 'blue', 64),
  '/static/account/community.png': tile('users-three', 'mint', 64),
  '/static/account/choose.png': glyph('caret-right', 'soft', 16),
  '/static/account/select.png': glyph('caret-down-fill', 'soft', 14),
  '/static/account/time.png': duo('clock', 'blue', 22),
  '/static/account/map.png': duo('map-pin', 'coral', 22),
  '/static/account/theme.png': duo('flag-pennant', 'sun', 22),
  '/static/account/tel.png': duo('phone', 'mint', 22),
  '/static/account/remark.png': duo('note-pencil', 'blue', 22),
}
