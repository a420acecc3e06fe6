import { refuse } from '../../refusal'
import { inDays } from '../dates'
import { extraSampleUsers, sampleUsers } from '../people/people'
import { goodsOf, type Goods } from './goods'
import { shopOf, type Shop } from './shops'

export type ShopPostKind = 'new' | 'live' | 'want' | 'activity' | 'show'

export interface ShopPostComment {
  id: number
  person: number
  text: string
  time: Date
  likes: Set<number>
}

/** A post by a shop. */
export interface ShopPost {
  id: number
  shop: Shop
  kind: ShopPostKind
  content: string
  photos: string[]
  goods: Goods[]
  /** For live broadcasts: the number of views and of likes. */
  live?: { views: number; likes: number }
  views: number
  /** Number of likes besides those in `likes`. */
  liked: number
  likes: Set<number>
  comments: ShopPostComment[]
  time: Date
}

const { qing, man, zhe } = sampleUsers
let lastComment = 0
const sampleComment = (person: number, text: string, days: number): ShopPostComment => ({
  id: ++lastComment,
  person,
  text,
  time: inDays(days, '20:10'),
  likes: new Set(extraSampleUsers.slice(0, (lastComment * 3) % 9).map(({ id }) => id)),
})

const replay = (video: string) => `<p><video src="/uploads/${video}.mp4" controls playsinline></video></p>`

type Row = [shop: number, kind: ShopPostKind, content: string, photos: string[], goods: number[], comments?: string[]]
const samplePosts: Row[] = [
  [
    1,
    'new',
    '<p>缓震跑鞋 <b>三个新颜色</b> 到店</p>',
    ['ware-shoe-coral', 'ware-shoe-blue', 'ware-shoe-mint'],
    [1],
    ['湖水绿有 41 吗？', '昨天试了，很软。'],
  ],
  [2, 'show', '老板娘背着 18L 上了栖云山，全程没有换肩。', ['hills-spring-walk-ye-4'], [13, 16], ['求路线']],
  [1, 'live', `<p>冬天跑步穿几层？店长现场讲</p>${replay('track')}`, ['track-dusk-jog-mu-wide-3'], [4, 5]],
  [
    3,
    'activity',
    '拍一段你的投篮发给客服，连进五个送毛巾',
    ['court-day-dribble-ke-3', 'ware-towel-coral'],
    [20, 22],
    ['三分算吗？'],
  ],
  [1, 'want', '想要夜光袜子的人多吗？评论里说一声，多就进货', [], [6], ['要', '要两双', '我也要']],
  [2, 'new', '保温水壶多了 1.5 升的', ['ware-bottle-coral', 'ware-bottle-violet'], [17]],
  [2, 'live', `<p>背包怎么装才不勒肩膀</p>${replay('hike')}`, ['hills-day-walk-ye-wide-5'], [14]],
  [
    1,
    'show',
    '客人的晨跑：六点的望潮桥',
    ['river-dawn-jog-man-2', 'river-dawn-jog-zhe-7', 'road-dawn-jog-qing-3', 'river-spring-walk-zhou-4'],
    [],
  ],
  [3, 'new', '六号比赛篮球到货，室内地板专用', ['ware-ball-coral'], [21]],
  [1, 'activity', '旧鞋换新：带一双跑过 800 公里的鞋来，减 50', ['road-dusk-sprint-gu-6'], [2, 3]],
  [2, 'want', '越野跑鞋想看哪个颜色？', ['ware-shoe-mint', 'ware-shoe-sun'], [18]],
  [3, 'show', '这颗球陪我们打了三年', ['ware-ball-sun'], [20]],
]

export const shopPosts: ShopPost[] = samplePosts.map(([shop, kind, content, photos, goods, comments = []], at) => ({
  id: at + 1,
  shop: shopOf(shop),
  kind,
  content,
  photos,
  goods: goods.map(goodsOf),
  live: kind === 'live' ? { views: 1260 - at * 90, likes: 388 - at * 21 } : undefined,
  views: 2310 - at * 143,
  liked: 96 - at * 7,
  likes: new Set(at % 4 === 1 ? [qing.id] : []),
  comments: comments.map((text, n) => sampleComment([man.id, zhe.id, extraSampleUsers[at]!.id][n % 3]!, text, -at)),
  time: inDays(-at, '11:30'),
}))

export const shopPostOf = (id?: string) => shopPosts.find(post => post.id === Number(id)) ?? refuse('内容已删除')

/** Adds or removes a like. Returns whether the person likes it now. */
export function toggleLike({ likes }: { likes: Set<number> }, person: number, isWanted = !likes.has(person)) {
  if (isWanted) likes.add(person)
  else likes.delete(person)
  return isWanted
}

export function addShopPostComment(post: ShopPost, person: number, text: string) {
  if (!text.trim()) refuse('请输入评论内容')
  post.comments.unshift({ id: ++lastComment, person, text, time: new Date(), likes: new Set() })
}
