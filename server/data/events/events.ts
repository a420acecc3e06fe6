import { refuse } from '../../refusal'
import { placeOf, roads, type Place, type Point } from '../../map/ground'
import { inDays, minutesAfter, momentOf, nextWeekday, nextMonth } from '../dates'

/** The things that an entrant gets for an event, and their price. */
export interface Pack {
  id: number
  title: string
  yuan: number
  /** Where entrants fetch the pack, unless it is posted. */
  address: string
  isPosted?: boolean
}

export interface Group {
  id: number
  title: string
  kilometres?: number
  places: number
  /** Number of entrants besides those in `entries`. */
  entered: number
  packs: Pack[]
}

/** A spot on a route. To finish, runners have to pass a certain share of the route's check points. */
export interface CheckPoint {
  title: string
  place: Place
  /** The app speaks these words when a runner reaches the check point. */
  words: string
}

/** An exercise that people do before the camera, at a sports meeting. */
export interface Project {
  id: number
  title: string
  /** Name of the exercise's page in the app. Empty for 全部, which stands for all exercises of the meeting. */
  jump: string
  /**
   * `timed`: as many repetitions as possible in `value` minutes. `counted`: `value` repetitions as fast as possible.
   * `total`: `value` repetitions altogether, over several trainings.
   */
  type: 'timed' | 'counted' | 'total'
  value: number
}

export interface CityEvent {
  id: number
  kind: 'match' | 'online' | 'marathon' | 'meeting' | 'clockIn' | 'puzzle' | 'steps' | 'walk'
  /** One of `eventCategories`. */
  category: number
  title: string
  introduction: string
  signUp: { from: Date; to: Date }
  start: Date
  end: Date
  place: string
  at: Point
  /** In kilometres. */
  distance?: number
  groups: Group[]
  /** How long an unpaid entry is kept. */
  minutesToPay: number
  /** Entrants may withdraw until this time. Then the places are drawn by lot. Undefined if nobody may withdraw. */
  withdrawal?: Date
  /** Whether entrants must have proved their identity. */
  needsName: boolean
  /** Name of the event's photograph. */
  photo: string
  /** Only for online events: the distance may be covered in several runs, or along a route with check points. */
  online?: {
    isCumulative: boolean
    route?: CheckPoint[]
    share?: string
    medal: string
    /** Whether entrants have to fill in a form on a web page. */
    hasForm?: boolean
  }
  meeting?: {
    projects: Project[]
    password?: string
    /** What the ranking counts: each person's best result, all of their results, or either, as the viewer chooses. */
    counts: 'best' | 'all' | 'either'
    /** Whether people have to send a video of each result. */
    isFilmed?: boolean
    /** Address of the meeting's web page, if it has one. */
    page?: string
    /** Whether the meeting is for pupils, whose training days count for their school, grade and class. */
    isForSchools?: boolean
  }
  /** Cards that people put together piece by piece, with an exercise for each piece. */
  puzzle?: { choose: number; cards: string[]; draw: Date; prizes: string[] }
  /**
   * A map with points. For every `kcal` kilocalories burnt in a day, people may move one point further, at most `daily`
   * times a day.
   */
  steps?: { kcal: number; daily: number; points: string[]; hasLandmarks: boolean }
  /** The volunteers that the event is looking for. */
  volunteers?: { id: number; text: string; until: Date; positions: { id: number; title: string }[] }
}

/** Events of the `online` categories are in the catalogue of online marathons, all others in the list of matches. */
export const eventCategories = [
  { id: 1, title: '马拉松', online: false },
  { id: 2, title: '越野徒步', online: false },
  { id: 3, title: '骑行', online: false },
  { id: 4, title: '球类', online: false },
  { id: 5, title: '固定里程健康跑', online: true },
  { id: 6, title: '打卡路线跑', online: true },
  { id: 7, title: '全民健身', online: false },
]

export const WITHDRAWAL_TEXT =
  '<p>截止时间前可以退赛，报名费在5个工作日内原路退还。</p><p>截止后不再退费，名额也不能转让。</p>'
export const DECLARATION_TEXT =
  '<h2>参赛声明</h2><p>本人身体健康，了解比赛路线和规则，自愿参加并对自己的安全负责。</p><p>本人同意组委会为办理保险、计时和救援使用我的报名信息。</p>'

let lastId = 0
const pack = (title: string, yuan: number, address = '鹭洲体育中心 东门'): Pack => ({
  id: ++lastId,
  title,
  yuan,
  address,
})
const postedPack = (title: string, yuan: number): Pack => ({ ...pack(title, yuan, ''), isPosted: true })
const group = (title: string, [entered, places]: [number, number], packs: Pack[], kilometres?: number): Group => ({
  id: ++lastId,
  title,
  kilometres,
  places,
  entered,
  packs,
})
const project = (title: string, jump: string, type: Project['type'], value: number): Project => ({
  id: ++lastId,
  title,
  jump,
  type,
  value,
})

/** Spreads check points evenly over a part of a road, from its first point to its last. */
function checkPoints(road: string, [from, to]: [number, number], titles: string[]): CheckPoint[] {
  const { line } = roads.find(({ name }) => name === road)!
  return titles.map((title, at) => {
    const point = line[from + Math.round(((to - from) * at) / (titles.length - 1))]!
    return { title, place: placeOf(point), words: at ? `您已到达${title}。` : '' }
  })
}

/** The times of an event. Sign-up closes only an hour before the start, so that people can still join on the spot. */
const withOpenSignUp = (start: Date, hours: number) => ({
  start,
  end: minutesAfter(start, hours * 60),
  signUp: { from: inDays(-20, '9:00'), to: minutesAfter(start, -60) },
})

/** How many days before a match its places are drawn by lot. Packs are handed out after that, on the last day. */
const DRAW_DAYS = 2
/** Matches start at least this many days from today, so that their sign-up is still open. */
const MIN_DAYS_AHEAD = DRAW_DAYS + 1
function withDraw(start: Date, hours: number) {
  const withdrawal = minutesAfter(start, -DRAW_DAYS * 24 * 60)
  return { ...withOpenSignUp(start, hours), withdrawal, signUp: { from: inDays(-20, '9:00'), to: withdrawal } }
}
const usualRules = { minutesToPay: 30, needsName: false }

/** A match of an earlier year. */
const pastMatch = (
  id: number,
  category: number,
  title: string,
  day: string,
  place: string,
  at: Point,
  photo: string,
): CityEvent => {
  const start = momentOf(`${day} 07:30`)
  const before = (days: number) => minutesAfter(start, -days * 24 * 60)
  return {
    ...usualRules,
    id,
    kind: 'match',
    category,
    title,
    introduction: '已经跑完的比赛，成绩和照片还在。',
    signUp: { from: before(60), to: before(15) },
    start,
    end: minutesAfter(start, 360),
    place,
    at,
    groups: [group('公开组', [1200, 1200], [pack('基础包', 50)])],
    photo,
  }
}

export const events: CityEvent[] = [
  {
    ...usualRules,
    id: 1,
    kind: 'match',
    category: 1,
    title: '冬季半程马拉松',
    introduction: '从望潮桥出发，沿鸢江跑到海边，再跑回来。',
    ...withDraw(nextWeekday(0, '7:30', MIN_DAYS_AHEAD), 4),
    place: '望潮桥南',
    at: [-30, -260],
    distance: 21.1,
    groups: [
      group('半程组', [4862, 5000], [pack('基础包', 80, '望潮桥南'), pack('纪念包：T恤和奖牌', 148, '望潮桥南')], 21.1),
      group('迷你组', [1930, 2000], [pack('基础包', 30, '望潮桥南')], 5),
    ],
    needsName: true,
    photo: 'road-day-sprint-zhe-ye-5',
    volunteers: {
      id: 101,
      text: '<p>半马需要二百位志愿者：递水、指路、鼓掌。</p><p>每人发放雨衣、午餐和志愿服务证明。</p>',
      until: nextWeekday(0, '6:00', MIN_DAYS_AHEAD),
      positions: [
        { id: 1, title: '补给站' },
        { id: 2, title: '赛道引导' },
        { id: 3, title: '终点服务' },
      ],
    },
  },
  {
    ...usualRules,
    id: 2,
    kind: 'match',
    category: 1,
    title: '鸢江环湖夜跑',
    introduction: '戴上头灯，绕澄湖两圈。',
    ...withDraw(nextWeekday(4, '19:00', MIN_DAYS_AHEAD), 2),
    place: '澄湖公园东门',
    at: [4350, 3150],
    distance: 8,
    groups: [group('公开组', [236, 500], [pack('号码布', 0, '澄湖公园东门')], 8)],
    photo: 'river-dusk-run-man-gu-3',
  },
  {
    ...usualRules,
    id: 3,
    kind: 'walk',
    category: 2,
    title: '栖云山晨间徒步',
    introduction: '山野小叶带队，走得慢，停得多。',
    ...withOpenSignUp(nextWeekday(6, '8:00'), 4),
    place: '栖云山步道驿站',
    at: [-3300, -3250],
    distance: 12,
    groups: [group('公开组', [58, 80], [], 12)],
    photo: 'hills-spring-walk-ye-qing-8',
  },
  {
    ...usualRules,
    id: 4,
    kind: 'match',
    category: 3,
    title: '东屿环岛骑行',
    introduction: '二十六公里，海一直在右手边。',
    ...withDraw(nextWeekday(0, '9:00', MIN_DAYS_AHEAD), 3),
    place: '东屿灯塔广场',
    at: [12900, 1650],
    distance: 26,
    groups: [group('公路车组', [174, 300], [pack('基础包', 30, '东屿灯塔广场')], 26)],
    photo: 'road-dawn-ride-gu-2',
  },
  {
    ...usualRules,
    id: 5,
    kind: 'match',
    category: 4,
    title: 'Quenlo市第十二届市民篮球三人赛暨冬季社区联赛',
    introduction: '三个人，半个场，十分钟。',
    ...withDraw(nextWeekday(6, '14:00', MIN_DAYS_AHEAD), 4),
    place: '鹭洲体育中心',
    at: [2080, -1340],
    groups: [group('公开组', [23, 32], [pack('参赛包：三件背心', 60)])],
    // The time to pay is longer than usual, as the members of a team have to agree first.
    minutesToPay: 120,
    photo: 'court-day-shoot-ke-yue-4',
  },
  {
    ...usualRules,
    id: 6,
    kind: 'match',
    category: 1,
    title: '第六届Quenlo市全民健身月江岸昼夜跑',
    introduction: '从西口码头跑到入海口，再沿原路跑回来。昼夜不停，几点来都能出发。',
    signUp: { from: inDays(-40, '9:00'), to: inDays(-7, '18:00') },
    start: inDays(0, '0:00'),
    end: inDays(1, '23:59'),
    place: '望潮桥北',
    at: [-30, 200],
    distance: 36.4,
    groups: [group('公开组', [317, 320], [pack('参赛包', 60, '望潮桥北')], 36.4)],
    photo: 'river-dawn-jog-zhe-man-2',
  },
  {
    ...usualRules,
    id: 7,
    kind: 'online',
    category: 5,
    title: '秋日江岸线上10公里',
    introduction: '在哪里跑都算，一次跑完十公里。',
    signUp: { from: inDays(-75, '9:00'), to: inDays(-40, '18:00') },
    start: inDays(-60),
    end: inDays(-30),
    place: '线上',
    at: [0, 0],
    distance: 10,
    groups: [group('10公里', [2630, 5000], [postedPack('完赛奖牌', 39)], 10)],
    photo: 'river-dusk-run-qing-8',
    online: { isCumulative: false, medal: '江岸十公里' },
  },
  {
    ...usualRules,
    id: 8,
    kind: 'online',
    category: 5,
    title: '新年百里跑',
    introduction: '四十五天，攒够五十公里。每次都算。',
    signUp: { from: inDays(-20), to: inDays(25) },
    start: inDays(-15),
    end: inDays(30),
    place: '线上',
    at: [0, 0],
    distance: 50,
    groups: [
      group('50公里', [1874, 10_000], [pack('电子证书', 0, ''), postedPack('奖牌和证书', 49)], 50),
      group('100公里', [612, 10_000], [pack('电子证书', 0, ''), postedPack('奖牌和证书', 49)], 100),
    ],
    withdrawal: inDays(20),
    photo: 'road-dusk-run-man-gu-6',
    online: { isCumulative: true, medal: '新年百里' },
  },
  {
    ...usualRules,
    id: 9,
    kind: 'online',
    category: 6,
    title: '鸢江六桥打卡跑',
    introduction: '沿北岸绿道经过六个打卡点，到了就会听见。',
    signUp: { from: inDays(-10), to: inDays(18) },
    start: inDays(-8),
    end: inDays(20),
    place: '鸢江北岸绿道',
    at: [0, 130],
    distance: 5,
    groups: [group('5公里', [407, 2000], [pack('电子证书', 0, '')], 5)],
    photo: 'river-day-jog-lu-4',
    online: {
      isCumulative: false,
      route: checkPoints('鸢江北岸绿道', [230, 400], ['望潮桥', '芦苇滩', '文津桥', '观鹭台', '海棠桥', '江湾码头']),
      share: '80%',
      medal: '六桥通行证',
    },
  },
  {
    ...usualRules,
    id: 10,
    kind: 'online',
    category: 5,
    title: '元宵灯下5公里',
    introduction: '元宵节当晚，跑完去看灯。',
    signUp: { from: inDays(15), to: inDays(50) },
    start: inDays(55, '18:00'),
    end: inDays(55, '23:00'),
    place: '线上',
    at: [0, 0],
    distance: 5,
    groups: [group('5公里', [0, 3000], [pack('电子证书', 0, '')], 5)],
    photo: 'river-night-jog-yuan-3',
    online: { isCumulative: false, medal: '灯下五公里' },
  },
  {
    ...usualRules,
    id: 31,
    kind: 'online',
    category: 5,
    title: '冬日晨光线上5公里',
    introduction: '天亮以后出门，在哪里跑都算。',
    signUp: { from: inDays(-12), to: inDays(12) },
    start: inDays(-5),
    end: inDays(14),
    place: '线上',
    at: [0, 0],
    distance: 5,
    groups: [
      group('5公里', [938, 5000], [pack('电子证书', 0, ''), postedPack('奖牌和证书', 39)], 5),
      group('10公里', [417, 5000], [pack('电子证书', 0, ''), postedPack('奖牌和证书', 39)], 10),
    ],
    photo: 'hills-dawn-run-ye-2',
    online: { isCumulative: false, medal: '晨光五公里', hasForm: true },
  },
  {
    ...usualRules,
    id: 11,
    kind: 'meeting',
    category: 7,
    title: '冬季居家运动会',
    introduction: '不用出门，手机替你数。',
    signUp: { from: inDays(-12), to: inDays(16) },
    start: inDays(-12),
    end: inDays(16),
    place: '线上',
    at: [0, 0],
    groups: [group('公开组', [3308, 100_000], [])],
    photo: 'room-day-skip-yuan-1',
    meeting: {
      counts: 'either',
      projects: [
        project('全部', '', 'total', 0),
        project('跳绳', 'jump6', 'timed', 1),
        project('开合跳', 'jump3', 'counted', 50),
      ],
    },
  },
  {
    ...usualRules,
    id: 12,
    kind: 'meeting',
    category: 7,
    title: '澜东大学运动周',
    introduction: '校内活动，参与密码问体育委员。',
    signUp: { from: inDays(-3), to: inDays(4) },
    start: inDays(-3),
    end: inDays(4),
    place: '澜东大学',
    at: [-2860, 2960],
    groups: [group('在校生', [861, 20_000], [])],
    photo: 'track-day-skip-yuan-3',
    meeting: {
      counts: 'best',
      password: '13579',
      projects: [project('深蹲', 'shoulderKnee3', 'counted', 5), project('跳绳', 'jump6', 'timed', 1)],
    },
  },
  {
    ...usualRules,
    id: 13,
    kind: 'clockIn',
    category: 7,
    title: '二十一天晨练打卡',
    introduction: '每天一次，连着二十一天，为班级争光。',
    signUp: { from: inDays(-10), to: inDays(11) },
    start: inDays(-10),
    end: inDays(11),
    place: '线上',
    at: [0, 0],
    groups: [group('公开组', [1096, 100_000], [])],
    photo: 'room-dawn-stretch-man-2',
    meeting: {
      counts: 'all',
      isForSchools: true,
      projects: [
        project('跳绳', 'jump6', 'timed', 1),
        project('开合跳', 'jump3', 'counted', 30),
        project('深蹲', 'shoulderKnee3', 'total', 500),
      ],
    },
  },
  {
    ...usualRules,
    id: 14,
    kind: 'puzzle',
    category: 7,
    title: '拼出Quenlo八景',
    introduction: '选两张景，练一次翻开一块。',
    signUp: { from: inDays(-6), to: inDays(20) },
    start: inDays(-6),
    end: inDays(20),
    place: '线上',
    at: [0, 0],
    groups: [group('公开组', [742, 100_000], [])],
    photo: 'hills-dawn-4',
    puzzle: {
      choose: 2,
      cards: ['river-dawn-4', 'hills-spring-9', 'road-spring-2', 'river-dusk-3'],
      draw: inDays(21, '12:00'),
      prizes: ['计数跳绳', '游泳馆单次票', '运动毛巾'],
    },
  },
  {
    ...usualRules,
    id: 15,
    kind: 'steps',
    category: 7,
    title: '走遍鸢江',
    introduction: '每消耗一百千卡，向前一站。',
    signUp: { from: inDays(-30), to: inDays(60) },
    start: inDays(-30),
    end: inDays(60),
    place: '线上',
    at: [0, 0],
    groups: [group('公开组', [2215, 100_000], [])],
    photo: 'river-spring-walk-zhou-5',
    steps: {
      kcal: 100,
      daily: 3,
      points: ['望潮桥', '望潮公园', '文津桥', '海棠桥', '澄湖', '江口公园', '灯塔广场', '帆船基地'],
      hasLandmarks: false,
    },
  },
  {
    ...usualRules,
    id: 16,
    kind: 'steps',
    category: 7,
    title: '澜东大学五地标',
    introduction: '走完五处，校园就点亮了。',
    signUp: { from: inDays(-30), to: inDays(60) },
    start: inDays(-30),
    end: inDays(60),
    place: '线上',
    at: [-2860, 2960],
    groups: [group('在校生', [933, 20_000], [])],
    photo: 'track-spring-jog-lu-6',
    steps: { kcal: 150, daily: 2, points: ['图书馆', '钟楼', '操场', '银杏道', '大礼堂'], hasLandmarks: true },
  },
  {
    ...usualRules,
    id: 21,
    kind: 'puzzle',
    category: 7,
    title: '秋日拼图',
    introduction: '奖已经开了，去看看卡片后面是什么。',
    signUp: { from: inDays(-45), to: inDays(-15) },
    start: inDays(-45),
    end: inDays(-15),
    place: '线上',
    at: [0, 0],
    groups: [group('公开组', [1630, 100_000], [])],
    photo: 'hills-dusk-6',
    puzzle: {
      choose: 2,
      cards: ['hills-day-6', 'road-dusk-4', 'river-day-9', 'hills-spring-14'],
      draw: inDays(-14, '12:00'),
      prizes: ['运动毛巾', '游泳馆单次票', '计数跳绳'],
    },
  },
  {
    ...usualRules,
    id: 22,
    kind: 'meeting',
    category: 7,
    title: '青少年云上跳绳赛',
    introduction: '一分钟，为自己的班级跳。',
    signUp: { from: inDays(-9), to: inDays(12) },
    start: inDays(-9),
    end: inDays(12),
    place: '线上',
    at: [0, 0],
    groups: [group('学生组', [2140, 100_000], [])],
    photo: 'track-spring-skip-yuan-4',
    meeting: { counts: 'either', isForSchools: true, projects: [project('跳绳', 'jump6', 'timed', 1)] },
  },
  {
    ...usualRules,
    id: 23,
    kind: 'meeting',
    category: 7,
    title: '市民跳绳视频赛',
    introduction: '拍下一分钟，裁判看着视频数。',
    signUp: { from: inDays(-5), to: inDays(10) },
    start: inDays(-5),
    end: inDays(10),
    place: '线上',
    at: [0, 0],
    groups: [group('公开组', [518, 100_000], [])],
    photo: 'court-dawn-skip-man-7',
    meeting: { counts: 'best', page: '/h5/meeting', projects: [project('跳绳', 'jump6', 'timed', 1)] },
  },
  {
    ...usualRules,
    id: 24,
    kind: 'meeting',
    category: 7,
    title: '新春全家运动会',
    introduction: '每次挑战都留一段视频，跳绳计入排名。',
    signUp: { from: inDays(-2), to: inDays(14) },
    start: inDays(-2),
    end: inDays(14),
    place: '线上',
    at: [0, 0],
    groups: [group('公开组', [96, 100_000], [])],
    photo: 'room-dusk-stretch-gu-3',
    meeting: {
      counts: 'all',
      isFilmed: true,
      projects: [project('跳绳', 'jump6', 'timed', 1), project('深蹲', 'shoulderKnee3', 'counted', 30)],
    },
  },
  {
    ...usualRules,
    id: 25,
    kind: 'meeting',
    category: 7,
    title: '开春跳跃赛',
    introduction: '再练几天，三天后开始。',
    signUp: { from: inDays(3, '9:00'), to: inDays(17) },
    start: inDays(3, '9:00'),
    end: inDays(17),
    place: '线上',
    at: [0, 0],
    groups: [group('公开组', [0, 100_000], [])],
    photo: 'hills-dawn-jump-lu-2',
    meeting: { counts: 'best', projects: [project('合掌跳', 'jump5', 'timed', 1)] },
  },
  {
    ...usualRules,
    id: 26,
    kind: 'meeting',
    category: 7,
    title: '秋季午休十分钟',
    introduction: '午休时站起来动一动。',
    signUp: { from: inDays(-60), to: inDays(-25) },
    start: inDays(-60),
    end: inDays(-25),
    place: '线上',
    at: [0, 0],
    groups: [group('公开组', [1420, 100_000], [])],
    photo: 'court-day-stretch-ke-5',
    meeting: { counts: 'all', projects: [project('开合跳', 'jump3', 'timed', 1)] },
  },
  {
    ...usualRules,
    id: 32,
    kind: 'marathon',
    category: 1,
    title: '随到随跑五公里',
    introduction: '沿鸢江北岸跑，人到就出发。',
    signUp: { from: inDays(-30), to: inDays(30) },
    start: inDays(0, '6:00'),
    end: inDays(30),
    place: '鸢江北岸绿道',
    at: [0, 130],
    distance: 5,
    groups: [group('公开组', [318, 100_000], [], 5)],
    photo: 'river-dawn-run-qing-3',
  },
  pastMatch(17, 1, '2022鸢江马拉松', '2022-11-20', '望潮桥南', [-30, -260], 'road-day-sprint-zhe-5'),
  pastMatch(18, 2, '2022栖云山越野赛', '2022-04-16', '栖云山步道驿站', [-3300, -3250], 'hills-day-run-ye-6'),
  pastMatch(19, 1, '2021环湖女子半程马拉松', '2021-05-16', '澄湖公园东门', [4350, 3150], 'river-spring-jog-man-4'),
  pastMatch(20, 4, '2020市民羽毛球公开赛', '2020-10-24', '学府羽毛球馆', [-3400, 3580], 'hall-night-smash-he-4'),
  {
    ...usualRules,
    id: 41,
    kind: 'match',
    category: 1,
    title: '鸢江晨光10公里',
    introduction: '天刚亮的时候出发，南岸一路顺风。',
    signUp: { from: inDays(-30, '9:00'), to: inDays(-3, '18:00') },
    start: inDays(1, '7:30'),
    end: inDays(1, '10:30'),
    place: '白鹭桥南',
    at: [-3300, 380],
    distance: 10,
    groups: [group('10公里组', [796, 800], [pack('参赛包', 60, '白鹭桥南')], 10)],
    photo: 'river-dawn-run-qing-zhou-4',
  },
  {
    ...usualRules,
    id: 42,
    kind: 'match',
    category: 1,
    title: '初冬江岸10公里',
    introduction: '风从江上来，终点有姜茶。',
    signUp: { from: inDays(-40, '9:00'), to: inDays(-12, '18:00') },
    start: inDays(-6, '8:00'),
    end: inDays(-6, '11:00'),
    place: '白鹭桥南',
    at: [-3300, 380],
    distance: 10,
    groups: [group('10公里组', [600, 600], [pack('参赛包', 60, '白鹭桥南')], 10)],
    photo: 'river-day-run-qing-man-3',
  },
  {
    ...usualRules,
    id: 43,
    kind: 'match',
    category: 2,
    title: '栖云山越野15公里',
    introduction: '上山九百米，下山有热茶。',
    ...withDraw(nextMonth(0, '8:30', MIN_DAYS_AHEAD), 4),
    place: '栖云山步道驿站',
    at: [-3300, -3250],
    distance: 15,
    groups: [group('公开组', [143, 400], [pack('参赛包', 60, '栖云山步道驿站')], 15)],
    photo: 'hills-dawn-run-ye-zhou-9',
  },
  {
    ...usualRules,
    id: 44,
    kind: 'walk',
    category: 1,
    title: '望潮桥早晨慢跑',
    introduction: '跑得动就聊得动，跑完一起吃面。',
    ...withOpenSignUp(inDays(1, '6:40'), 1),
    place: '望潮桥南广场',
    at: [-30, -260],
    distance: 5,
    groups: [group('公开组', [21, 60], [], 5)],
    photo: 'river-dawn-jog-zhe-man-6',
  },
]

export const eventOf = (id: number) => events.find(event => event.id === id) ?? refuse('活动不存在')

export function signUpStateOf({ signUp }: CityEvent): 'coming' | 'open' | 'over' {
  const now = new Date()
  return now < signUp.from ? 'coming' : now < signUp.to ? 'open' : 'over'
}

export function stateOfEvent({ start, end }: CityEvent): 'coming' | 'running' | 'over' {
  const now = new Date()
  return now < start ? 'coming' : now < end ? 'running' : 'over'
}
