import { refuse } from '../../refusal'
import { trackLengthM, type Place } from '../../map/ground'
import { describePlace } from '../../map/places'
import { inDays } from '../dates'
import { sampleUsers, type Person } from '../people/people'
import { addSampleWorkouts, workouts, type WorkoutKindNumber } from './workouts'
import { nextId } from '../ids'
import { recordsOfPeople } from '../records'

export interface Remark {
  id: number
  person: number
  text: string
  time: Date
  likes: Set<number>
  /** Id of the remark that this one answers. */
  answers?: number
  /** Id of the first remark of its thread. */
  thread?: number
}

/** A route that somebody ran, walked or rode, and has shared with others. */
export interface SportsRoute {
  id: number
  /** Id of the person who shared the route. */
  person: number
  /** Id of the workout whose track the route follows. */
  workout: number
  title: string
  kind: WorkoutKindNumber
  /** From 1 to 5. */
  difficulty: number
  address: string
  created: Date
  cover?: string
  /** A description by the city's staff, which most routes don't have. */
  told?: { recommend: string; type: string; surface: string; service: string; night: string; photos: string[] }
  /** Who has used the route since it was shared, and how they rated it. */
  uses: { person: number; kind: WorkoutKindNumber; difficulty: number; score: number }[]
  /** Earlier runs, walks and rides, which aren't in `uses`. */
  before: [runs: number, walks: number, rides: number]
  remarks: Remark[]
}

export const routes = recordsOfPeople<SportsRoute>()

export const routeOf = (id: number) => routes.find(route => route.id === id) ?? refuse('路线不存在')

export const trackOf = ({ workout }: SportsRoute): Place[] => workouts.find(({ id }) => id === workout)?.track ?? []
export const lengthOf = (route: SportsRoute) => Math.round(trackLengthM(trackOf(route)) / 10) / 100

/** How often the route was run, walked and ridden. */
export const usesBySport = ({ before, uses }: SportsRoute) =>
  ([2, 3, 4] as const).map((kind, at) => before[at]! + uses.filter(use => use.kind === kind).length)

type Given = Pick<SportsRoute, 'title' | 'difficulty' | 'address'>

/** Shares a person's workout as a route. If it has been shared already, only the description changes. */
export function addRoute(person: number, id: number, given: Given) {
  const workout = workouts.find(workout => workout.id === id && workout.person === person) ?? refuse('运动记录不存在')
  const known = routes.find(route => route.workout === id)
  if (known) return Object.assign(known, given)
  const route: SportsRoute = {
    ...given,
    id: nextId(routes),
    person,
    workout: id,
    kind: workout.kind,
    created: new Date(),
    uses: [],
    before: [0, 0, 0],
    remarks: [],
  }
  routes.push(route)
  return route
}

/** Stores a person's rating. It replaces their earlier one. */
export function rate(route: SportsRoute, use: SportsRoute['uses'][number]) {
  route.uses = [...route.uses.filter(({ person }) => person !== use.person), use]
}

export function scoreOf({ uses }: SportsRoute) {
  const scores = uses.map(({ score }) => score).filter(Boolean)
  return scores.length ? Math.round((scores.reduce((sum, score) => sum + score) / scores.length) * 10) / 10 : 0
}

let lastRemark = 0

export function addRemark(route: SportsRoute, person: number, text: string, answers?: number) {
  if (!text.trim()) refuse('请输入内容')
  const answered = route.remarks.find(({ id }) => id === answers)
  if (answers && !answered) refuse('评论不存在')
  const thread = answered && (answered.thread ?? answered.id)
  const added: Remark = { id: ++lastRemark, person, text, time: new Date(), likes: new Set(), answers, thread }
  route.remarks.push(added)
  return added
}

export const remarkOf = (id: number) =>
  routes.flatMap(({ remarks }) => remarks).find(remark => remark.id === id) ?? refuse('评论不存在')

const { qing, zhe, man, ye, gu, zhou, lu, ke, mu, yuan, he, yue } = sampleUsers

type Known = Given &
  Pick<SportsRoute, 'cover' | 'told' | 'before'> & {
    days: number
    scores: number[]
    said: [who: { id: number }, text: string][]
  }

/** Adds a sample route, by default from a person's first workout of that kind. */
function addSampleRoute(
  { id }: Person,
  kind: WorkoutKindNumber,
  { days, scores, said, ...known }: Known,
  workout = workouts.find(workout => workout.person === id && workout.kind === kind)!,
) {
  const route = addRoute(id, workout.id, known)
  Object.assign(route, known, { created: inDays(days, '9:20') })
  const judges = [qing, zhe, man, ye, gu, zhou, lu]
  scores.forEach((score, at) => rate(route, { person: judges[at]!.id, kind, difficulty: known.difficulty, score }))
  said.forEach(([who, text], at) => {
    addRemark(route, who.id, text).time = inDays(days + 3 * (at + 1), '20:10')
  })
}

addSampleRoute(qing, 2, {
  title: '鸢江北岸晨跑线',
  difficulty: 2,
  address: '鹭洲区鸢江北路',
  days: -90,
  before: [1260, 410, 86],
  scores: [5, 5, 4, 5],
  said: [
    [zhe, '六点半以前没有车声。'],
    [lu, '第二个饮水点的水最凉。'],
    [zhou, '我走，你们跑。'],
  ],
  told: {
    recommend: '江面开阔，全程没有路口。早上顺光去，逆光回。',
    type: '城市绿道',
    surface: '塑胶和沥青',
    service: '每两公里有饮水点和储物柜，望潮公园有洗手间。',
    night: '路灯亮到十一点，桥下略暗，建议带头灯。',
    photos: ['river-dawn-4', 'river-dusk-3', 'river-day-jog-lu-4', 'river-spring-2'],
  },
})
addSampleRoute(ye, 3, {
  title: '栖云山北坡茶亭线',
  difficulty: 4,
  address: '栖云区栖云路200号',
  days: -80,
  before: [96, 1530, 0],
  scores: [5, 4, 5],
  said: [[qing, '第二个岔路口往左，右边木梯在修。']],
  told: {
    recommend: '上山四十分钟有茶亭，热水一元，风景不要钱。',
    type: '登山步道',
    surface: '石阶、木梯和土路',
    service: '驿站有饮水、急救箱和登山杖。',
    night: '没有路灯，日落前请下山。',
    photos: ['hills-spring-9', 'hills-dawn-4', 'hills-day-6'],
  },
})
addSampleRoute(man, 2, {
  title: '澄湖慢跑圈',
  difficulty: 1,
  address: '鹭洲区澄湖公园',
  days: -60,
  before: [870, 960, 120],
  scores: [4, 4, 5, 4],
  said: [[man, '一圈四公里，可以一直数白鹭。']],
  told: {
    recommend: '平，安静，适合第一次跑步的人。',
    type: '环湖步道',
    surface: '塑胶',
    service: '东门有储物柜和洗手间。',
    night: '全程路灯，周四有夜跑团。',
    photos: ['river-spring-jog-man-4', 'river-day-2'],
  },
})
addSampleRoute(gu, 4, {
  title: '环城单车线',
  difficulty: 3,
  address: '鹭洲区环城路',
  days: -45,
  before: [0, 0, 640],
  scores: [4, 5],
  said: [[gu, '逆时针骑，最后五公里顺风。']],
  told: undefined,
})
addSampleRoute(zhe, 2, {
  title: '南岸节奏跑',
  difficulty: 3,
  address: '鹭洲区鸢江南路',
  days: -30,
  before: [310, 64, 12],
  scores: [5, 4],
  said: [],
  told: undefined,
})

/** More sample routes. A workout is added for each of them. */
const moreSampleRoutes: [
  who: Person,
  kind: WorkoutKindNumber,
  road: string,
  km: number,
  difficulty: number,
  title: string,
][] = [
  [lu, 2, '文津路', 5, 2, '文津路夜跑线'],
  [ke, 2, '体育路', 3, 1, '体育中心外圈'],
  [mu, 3, '栖云路', 3, 3, '栖云路上山前段'],
  [yuan, 2, '学府路', 4.5, 2, '大学城早操线'],
  [he, 2, '槐荫路', 6, 2, '槐荫路树下六公里'],
  [mu, 3, '钟楼路', 4, 1, '老城钟楼散步'],
  [lu, 4, '灯塔路', 12, 2, '灯塔环岛骑行'],
  [yuan, 3, '帆影路', 3.4, 1, '帆影路看海'],
  [ke, 4, '澄溪大道', 38, 5, '澄溪大道长骑'],
  [yue, 2, '海棠路', 7, 3, '海棠桥两岸'],
  [he, 4, '南浦路', 20, 3, '南浦路来回骑'],
]
const USUAL_BY_KIND: Record<WorkoutKindNumber, { before: SportsRoute['before']; cover: string; pace: number }> = {
  2: { before: [42, 9, 3], cover: 'road-dawn-jog', pace: 340 },
  3: { before: [6, 57, 0], cover: 'hills-day-walk', pace: 800 },
  4: { before: [0, 2, 71], cover: 'road-dusk', pace: 180 },
}
moreSampleRoutes.forEach(([who, kind, road, km, difficulty, title], at) => {
  const { before, cover, pace } = USUAL_BY_KIND[kind]
  addSampleWorkouts(who, kind, road, { every: 160 + at, times: 1, km, pace })
  const workout = workouts.at(-1)!
  const { district } = describePlace(workout.track[0]!)
  const known = { title, difficulty, address: district + road, days: -150 - at, before, cover: `${cover}-${at}` }
  addSampleRoute(who, kind, { ...known, scores: [4, 5, 3 + (at % 3)], said: [] }, workout)
})
