import { inDays } from '../dates'
import { recordsOfPeople } from '../records'
import { extraSampleUsers, sampleUsers } from '../people/people'
import { goods, type Goods } from './goods'
import type { Line } from './purchases'

export interface Review {
  id: number
  goods: Goods
  person: number
  /** The line of the order that the review is about. Sample reviews have none. */
  line?: Line
  options: string[]
  stars: number
  text: string
  photos: string[]
  time: Date
}

const reviews = recordsOfPeople<Review>()

export function addReview(given: Omit<Review, 'id' | 'time'>, time = new Date()) {
  const review: Review = { id: reviews.length + 1, ...given, time }
  reviews.push(review)
  return review
}

/** The reviews of some goods, or by a person, the newest first. */
export const reviewsOf = (of: { goods: Goods } | { person: number }) =>
  reviews
    .filter(review => ('goods' in of ? review.goods === of.goods : review.person === of.person))
    .sort((a, b) => b.time.getTime() - a.time.getTime())

export const VERDICTS = { good: [4, 5], pertinent: [3, 3], poor: [0, 2] } as const
export const isVerdict = ({ stars }: Review, verdict: keyof typeof VERDICTS) =>
  stars >= VERDICTS[verdict][0] && stars <= VERDICTS[verdict][1]

/** Users can filter reviews by these words. */
export const TOPICS = ['包装好', '尺码准', '物流快', '性价比高']

const SAMPLE_REVIEWS: [stars: number, text: string, photos?: number][] = [
  [5, '周末带着去了江边，用起来很顺手，物流快。', 2],
  [5, '尺码准，照着平时的买就行。'],
  [4, '颜色比图片上稍微浅一点，不影响用。', 1],
  [5, '第二次买了，给家里人也带了一份，性价比高。'],
  [3, '还行，等了四天才到。'],
  [5, '包装好，里面还有一张手写的卡片。', 3],
  [4, '用了半个月再来评价，没有问题。'],
  [2, '收到时盒子压坏了，客服给换了新的。', 1],
  [5, '跑团里三个人都买了同款。'],
  [5, '物流快，昨晚下单今天中午就到。'],
  [4, '做工不错，线头比较少。', 5],
  [5, '性价比高，比商场里便宜不少。'],
  [1, '不太适合我，退了。退款很快。'],
]

const { man, yuan, qing } = sampleUsers
goods.forEach((item, at) => {
  const count = at ? 2 + ((at * 5) % 12) : 26
  for (let n = 0; n < count; n++) {
    const [stars, text, photos = 0] = SAMPLE_REVIEWS[(at + n) % SAMPLE_REVIEWS.length]!
    addReview(
      {
        goods: item,
        person: extraSampleUsers[(at * 11 + n * 7) % extraSampleUsers.length]!.id,
        options: item.skus[(n * 3) % item.skus.length]!.options,
        stars,
        text,
        photos: Array.from({ length: photos }, (_, i) => item.photos[i % item.photos.length]!),
      },
      inDays(-n * 2 - 2, `${8 + (n % 12)}:${10 + ((at * 3 + n) % 50)}`),
    )
  }
})
const [shoe, , , tee, , , , rope] = goods
const addSampleReview = (item: Goods, person: number, text: string, photos: string[] = []) =>
  addReview({ goods: item, person, options: item.skus[1]!.options, stars: 5, text, photos }, inDays(-1, '21:04'))
addSampleReview(shoe!, man.id, '周末穿着跑了十五公里，前掌软，落地稳，脚背一点不磨。', ['track-dawn-jog-man-3'])
addSampleReview(tee!, yuan.id, '跳了一千个绳，后背还是干的。')
const jumped = { goods: rope!, person: qing.id, options: rope!.skus[0]!.options, stars: 5, photos: ['ware-rope-coral'] }
addReview({ ...jumped, text: '计数准，雨天在客厅跳也不打脚。' }, inDays(-37, '21:00'))
