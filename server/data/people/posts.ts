import { dateText, durationText, inDays, inPastDays, minutesAfter, momentOf, unixSeconds } from '../dates'
import { addInteraction, interactionsOf, markRead, removeInteraction } from './notices'
import { people, sampleUsers, type Person } from './people'
import { addSampleWorkout, workouts, type Workout } from '../training/workouts'

export interface Comment {
  id: number
  user: number
  text: string
  /** Seconds since 1970. */
  time: number
  likes: Set<number>
  /** Id of the comment that began the thread; undefined unless this is an answer. */
  thread?: number
  /** Id of the user whom this comment answers. */
  answers?: number
  /** Id of the comment that this one answers. */
  answered?: number
}

export interface Post {
  id: number
  user: number
  text: string
  /** What the post shows: 0 pictures, 1 a video, 2 a run, 3 a web page. */
  kind: number
  images: string[]
  /** Address of the video, or of the run's web page. */
  address: string
  /** The shared web page, as encoded JSON. */
  extend: string
  time: string
  /** Ids of the users who like the post. */
  likes: Set<number>
  /** The comments on the post, the oldest first. */
  comments: Comment[]
}

const { qing, zhe, man, ye, yuan, gu, yue, zhou, lu, ke, mu, he } = sampleUsers

/** All posts, the newest first. */
export const posts: Post[] = []

let lastPost = 0

export function addPost(post: Partial<Post> & { user: number }) {
  posts.unshift({
    text: '',
    kind: 0,
    images: [],
    address: '',
    extend: '',
    time: dateText(new Date()),
    likes: new Set(),
    comments: [],
    ...post,
    id: ++lastPost,
  })
  return posts[0]!
}

export const removePost = (post: Post) => void posts.splice(posts.indexOf(post), 1)

let lastComment = 0

export function addComment(post: Post, comment: Partial<Comment> & { user: number; text: string }) {
  const added = { time: unixSeconds(new Date()), likes: new Set<number>(), ...comment, id: ++lastComment }
  post.comments.push(added)
  const heard = { from: added.user, post: post.id, comment: added.id, time: new Date(added.time * 1000) }
  addInteraction(added.answers ?? post.user, { ...heard, kind: added.answers ? 'answer' : 'comment' })
  return added
}

export function like(post: Post, person: number, on: boolean, comment?: Comment) {
  const { likes, user } = comment ?? post
  if (likes.has(person) === on) return
  const heard = { from: person, post: post.id, comment: comment?.id, kind: 'like' } as const
  if (on) {
    likes.add(person)
    addInteraction(user, heard)
  } else {
    likes.delete(person)
    removeInteraction(each =>
      Object.entries(heard).every(([name, value]) => each[name as keyof typeof heard] === value),
    )
  }
}

const SAMPLE_COMMENTS = [
  '明早也算我一个。',
  '这光线真好。',
  '看饿了，跑完吃什么？',
  '我还在床上，先点个赞。',
  '收藏了，周末去。',
  '几点出发？',
  '膝盖不允许，眼睛允许。',
  '昨天在路上好像看到你了。',
  '下次叫上我。',
  '今天我也出门了，走到楼下。',
  '空气好的时候就该这样。',
  '鞋子是哪双？',
  '加油，慢慢来。',
]
const SAMPLE_ANSWERS = ['来，带上水。', '好，明早见。', '哈哈，先睡醒再说。', '说定了。', '记得系紧鞋带。']

const rotated = <Item>(items: readonly Item[], by: number) => items.map((_, at) => items[(at + by) % items.length]!)

/** Ids of `count` people, different ones for each post. The main sample user is left out. */
const someOf = (count: number, post: number) =>
  rotated(
    people.filter(person => person !== qing),
    post * 29,
  )
    .slice(0, count)
    .map(({ id }) => id)

/**
 * Adds sample comments. Up to a quarter of them are answers: the post's author talks with the last person who
 * commented.
 */
function addSampleComments(post: Post, count: number) {
  const answers = rotated(SAMPLE_ANSWERS, post.id).slice(0, count >> 2)
  const writers = someOf(count - answers.length, post.id + 3)
  const texts = rotated(SAMPLE_COMMENTS, post.id * 5)
  const begun = unixSeconds(momentOf(post.time))
  const more = (at: number) => ({
    time: Math.min(begun + (at + 1) * 260, unixSeconds(new Date())),
    likes: new Set(someOf(at % 5, at)),
  })
  writers.forEach((user, at) => addComment(post, { user, text: texts[at % texts.length]!, ...more(at) }))
  const thread = lastComment
  const pair = [post.user, writers.at(-1)!]
  answers.forEach((text, at) => {
    const answered = { thread, answers: pair[1 - (at % 2)], answered: lastComment }
    addComment(post, { user: pair[at % 2]!, text, ...answered, ...more(writers.length + at) })
  })
}

function addSamplePost(
  who: Person,
  when: [days: number, time: string],
  text: string,
  more: Partial<Post>,
  counts: number[],
) {
  const [likes = 0, comments = 0] = counts
  const post = addPost({ user: who.id, text, time: dateText(inPastDays(...when)), ...more })
  post.likes = new Set(someOf(likes, post.id))
  addSampleComments(post, comments)
  return post
}

const photos = (...names: string[]) => ({ images: names.map(name => `/uploads/${name}.png`) })

/** Adds a post about a run, as the app shares it. */
function addSampleRun(who: Person, { id, title, seconds, pace, ended }: Workout, counts: number[]) {
  const text = [title, durationText(seconds), pace.replaceAll('’', "'")].join('/')
  const run = { kind: 2, address: `/share/outdoor/index.html#/?id=${id}`, time: dateText(minutesAfter(ended, 5)) }
  return addSamplePost(who, [0, '0:00'], text, run, counts)
}

/** The page of an event, as the app shares it. */
const sharedWalk = {
  path: '/h5/walk?data={"id":3,"baseUrl":"/","from":"APP"}&timestamp=0',
  title: '栖云山晨间徒步',
  cover: '',
  from: 'APP',
}

addSamplePost(
  he,
  [-16, '21:30'],
  '今晚只教步子，没有人碰球。下课时每个人都比来的时候安静。',
  photos('hall-night-smash-he-4'),
  [38, 6],
)
addSamplePost(
  ke,
  [-15, '22:04'],
  '输了十二分，赢了一碗面。',
  photos('court-dusk-shoot-ke-9', 'court-night-dribble-ke-2'),
  [52, 9],
)
addSamplePost(
  qing,
  [-14, '18:12'],
  '新鞋第一天，鸢江边的风刚好。',
  photos('river-dusk-run-qing-8', 'track-dawn-stretch-qing-3', 'road-spring-jog-qing-5'),
  [64, 7],
)
addSamplePost(
  ye,
  [-13, '15:40'],
  '山顶的茶亭重新开门了，热水一元，风景不要钱。',
  photos('hills-day-stretch-ye-6', 'hills-spring-12'),
  [81, 10],
)
addSamplePost(zhou, [-12, '10:02'], '桥头下棋的老李说他也要一天一万步。我们走着瞧。', {}, [139, 24])
addSamplePost(lu, [-11, '7:05'], '今天多游了两百米，因为忘了数。', photos('pool-dawn-7'), [47, 5])
addSamplePost(
  yuan,
  [-10, '20:30'],
  '这个月的九张，从十个到一百四十二个。',
  photos(
    'room-day-skip-yuan-1',
    'room-dawn-skip-yuan-2',
    'track-day-skip-yuan-3',
    'room-dusk-skip-yuan-4',
    'court-day-skip-yuan-5',
    'room-night-skip-yuan-6',
    'track-dusk-skip-yuan-7',
    'room-spring-skip-yuan-8',
    'track-spring-jump-yuan-9',
  ),
  [118, 19],
)
addSamplePost(
  zhe,
  [-9, '8:20'],
  '早八跑团第三百次集合，来了四个人和一条狗。',
  photos('river-dawn-jog-zhe-man-2', 'river-dawn-jog-lu-5', 'road-dawn-run-zhou-3', 'river-day-9'),
  [102, 15],
)
addSamplePost(
  man,
  [-8, '7:50'],
  '慢慢跑，跑很久，今天看到一只白鹭站在跑道上。',
  photos('river-spring-jog-man-4', 'river-day-2'),
  [91, 12],
)
addSamplePost(gu, [-8, '17:15'], '换了新链条，声音像新的一样。人还是旧的。', photos('road-day-ride-gu-3'), [66, 8])
addSamplePost(
  mu,
  [-6, '19:10'],
  '十五公里处的水站搭好了。水是温的，掌声是热的。',
  photos('road-dusk-stretch-mu-6'),
  [73, 11],
)
addSamplePost(zhou, [-5, '10:15'], '今天一万零三步，多的三步是找钥匙。', photos('road-dawn-walk-zhou-7'), [157, 32])
addSamplePost(ke, [-5, '18:40'], '缺一个，八点，二号场。', photos('court-day-shoot-ke-4'), [29, 13])
addSamplePost(lu, [-4, '6:58'], '早上的泳池只有我和水。', photos('pool-day-4'), [44, 3])
addSampleRun(
  qing,
  workouts.findLast(({ person, track }) => person === qing.id && track.length)!,
  [57, 6],
)
addSamplePost(
  ye,
  [-3, '9:30'],
  '北坡昨夜下过雨，第二个岔路口往左，右边的木梯在修。',
  photos('hills-dawn-walk-ye-5', 'hills-spring-9'),
  [61, 7],
)
addSamplePost(
  yue,
  [-2, '18:40'],
  '跟拍了一圈，看看自己的脚落在哪里。',
  { kind: 1, address: '/uploads/run.mp4' },
  [48, 5],
)
addSamplePost(yuan, [-2, '20:05'], '一分钟 142 个！上个月还是 90。', photos('room-day-jump-yuan-3'), [95, 21])
addSamplePost(
  ye,
  [-1, '12:30'],
  sharedWalk.title,
  { kind: 3, ...photos('hills-spring-walk-ye-qing-8'), extend: encodeURIComponent(JSON.stringify(sharedWalk)) },
  [36, 4],
)
addSamplePost(
  gu,
  [-1, '16:48'],
  '环东屿第四十七圈，逆风。风是免费的教练。',
  photos('road-dusk-ride-gu-6', 'river-dusk-3'),
  [73, 8],
)
addSamplePost(qing, [-1, '17:20'], '栖云山徒步还缺两位领队，谁来？', {}, [24, 11])
addSampleRun(
  man,
  addSampleWorkout(man, 2, '澄湖环道', { km: 8.02, pace: 338, start: 3, ended: inPastDays(0, '7:30') }),
  [86, 9],
)
const { likes } = addSamplePost(
  zhe,
  [0, '8:12'],
  '六点四十从望潮桥出发，江面起着薄雾，八公里跑完刚好赶上日出。半马快到了，配速先稳住。',
  photos('river-dawn-jog-ye-2', 'track-day-sprint-zhe-9', 'hills-spring-14'),
  [127, 16],
)
likes.add(qing.id)
// Sorts the posts by time again: sample posts whose time today is still to come were dated yesterday instead.
posts.sort((one, other) => other.time.localeCompare(one.time))

// Adds new likes of the sample user's latest post. All comments and likes from before today count as read.
const mine = posts.find(({ user }) => user === qing.id)
if (mine) for (const { id } of [man, zhe]) like(mine, id, true)
markRead(interactionsOf(qing.id).filter(({ time }) => time < inDays(0)))
