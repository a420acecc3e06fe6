import { entriesOf } from '../events/entries'
import { effortsOf, type Effort } from './efforts'

/** What counts towards medals: a workout, a training before the camera, or a finish in an event. */
type Deed = Pick<Effort, 'kilometres' | 'kcal' | 'time'> & { kind: Effort['kind'] | 'event' }

const hourOf = ({ time }: Deed) => new Date(time.getTime() + 8 * 3_600_000).getUTCHours()

/** `add` counts one more workout, training or finish towards a medal. In `words`, the medal's goal replaces the *. */
const MEASURES = {
  kilometres: { words: '累计*公里', add: (sum, { kilometres }) => sum + kilometres },
  farthest: { words: '单次达到*公里', add: (best, { kilometres }) => Math.max(best, kilometres) },
  kcal: { words: '累计消耗*千卡', add: (sum, { kcal }) => sum + kcal },
  times: { words: '累计*次', add: sum => sum + 1 },
  mornings: { words: '早上八点前完成*次', add: (sum, deed) => sum + Number(hourOf(deed) < 8) },
  evenings: { words: '晚上七点后完成*次', add: (sum, deed) => sum + Number(hourOf(deed) >= 19) },
} satisfies Record<string, { words: string; add(before: number, deed: Deed): number }>

type MedalRow = [title: string, look: string, measure: keyof typeof MEASURES, goal: number]

const CATEGORIES: { title: string; kind: Deed['kind']; groups: Record<string, MedalRow[]> }[] = [
  {
    title: '跑步',
    kind: 2,
    groups: {
      累计里程: [
        ['迈出第一步', 'sneaker-move-coral', 'kilometres', 10],
        ['百里江岸', 'path-mint', 'kilometres', 100],
        ['六桥行者', 'bridge-blue', 'kilometres', 500],
        ['千里之行', 'mountains-sun', 'kilometres', 1000],
        ['环城百圈', 'planet-violet', 'kilometres', 3000],
        ['一路向前', 'rocket-coral', 'kilometres', 10_000],
      ],
      城市足迹: [
        ['晨光跑者', 'sun-horizon-sun', 'mornings', 10],
        ['灯塔半马', 'lighthouse-violet', 'farthest', 21.0975],
        ['跑步成习惯', 'tree-mint', 'times', 50],
        ['夜色跑者', 'moon-stars-blue', 'evenings', 10],
        ['全程马拉松', 'flag-checkered-coral', 'farthest', 42.195],
        ['风雨无阻', 'cloud-lightning-violet', 'times', 300],
      ],
    },
  },
  {
    title: '赛事',
    kind: 'event',
    groups: {
      完赛: [
        ['首次完赛', 'medal-sun', 'times', 1],
        ['赛场常客', 'flag-checkered-mint', 'times', 5],
        ['赛事达人', 'trophy-coral', 'times', 20],
      ],
    },
  },
  {
    title: 'AI运动',
    kind: 1,
    groups: {
      坚持训练: [
        ['镜头前的第一次', 'scan-smiley-violet', 'times', 1],
        ['训练三十次', 'barbell-blue', 'times', 30],
        ['训练三百次', 'lightning-sun', 'times', 300],
      ],
      燃烧卡路里: [
        ['小火苗', 'fire-coral', 'kcal', 5000],
        ['篝火', 'campfire-sun', 'kcal', 50_000],
        ['火箭燃料', 'rocket-launch-violet', 'kcal', 200_000],
      ],
    },
  },
  {
    title: '骑行',
    kind: 4,
    groups: {
      累计里程: [
        ['上路', 'bicycle-mint', 'kilometres', 50],
        ['追风', 'wind-blue', 'kilometres', 500],
        ['公路尽头', 'road-horizon-coral', 'kilometres', 3000],
      ],
    },
  },
  {
    title: '徒步',
    kind: 3,
    groups: {
      累计里程: [
        ['第一座山', 'boot-coral', 'kilometres', 30],
        ['认得每条岔路', 'compass-blue', 'kilometres', 300],
        ['山野为家', 'tent-mint', 'kilometres', 1000],
      ],
    },
  },
]

export interface Medal {
  id: number
  category: number
  group: string
  title: string
  words: string
  /** Name of an icon and its colour, such as medal-sun. */
  look: string
  /**
   * Returns when the medal was earned, or undefined. `deeds` are workouts, trainings and finishes, the oldest first.
   */
  earnedBy(deeds: Deed[]): Date | undefined
}

export const categories = CATEGORIES.map(({ title }, at) => ({ id: at + 1, title }))

export const medals: Medal[] = CATEGORIES.flatMap(({ kind, groups }, at) =>
  Object.entries(groups).flatMap(([group, rows]) =>
    rows.map(([title, look, measure, goal]) => {
      const { words, add } = MEASURES[measure]
      const earnedBy = (deeds: Deed[]) => {
        let reached = 0
        return deeds.find(deed => deed.kind === kind && (reached = add(reached, deed)) >= goal)?.time
      }
      const verb = kind === 'event' ? '完赛' : CATEGORIES[at]!.title
      return { category: at + 1, group, title, words: verb + words.replace('*', String(goal)), look, earnedBy }
    }),
  ),
).map((medal, at) => ({ id: at + 1, ...medal }))

/** Every medal, with the time when the person earned it, or undefined. */
export function medalsOf(person: number) {
  const finishes = entriesOf(person).flatMap(({ result }) =>
    result?.isFinished ? [{ ...result, kind: 'event' as const }] : [],
  )
  const deeds = [...effortsOf(person), ...finishes].sort((a, b) => Number(a.time) - Number(b.time))
  return medals.map(medal => ({ medal, earned: medal.earnedBy(deeds) }))
}

export const countMedals = (person: number) => medalsOf(person).filter(({ earned }) => earned).length

/** The levels: how many kilocalories each of them takes, its title and its icon. */
const LEVELS: [kcal: number, title: string, look: string][] = [
  [0, '起步', 'plant-mint'],
  [1000, '热身', 'sneaker-move-blue'],
  [5000, '稳步', 'footprints-coral'],
  [15_000, '加速', 'lightning-sun'],
  [30_000, '耐力', 'heartbeat-violet'],
  [60_000, '燃烧', 'fire-coral'],
  [120_000, '登高', 'mountains-mint'],
  [250_000, '腾空', 'rocket-launch-blue'],
  [500_000, '星辰', 'planet-violet'],
  [1_000_000, '王者', 'crown-sun'],
]

/**
 * All levels, each with the time when a person reached it. For the first level, this is the time of their first
 * workout, as the time when they joined isn't stored.
 */
export function levelsOf(person: number) {
  const efforts = effortsOf(person).reverse()
  let burnt = 0
  let at = 0
  const reached: (Date | undefined)[] = [efforts[0]?.time ?? new Date()]
  for (const { kcal, time } of efforts) {
    burnt += kcal
    while (LEVELS[at + 1] && burnt >= LEVELS[at + 1]![0]) reached[++at] = time
  }
  return LEVELS.map(([kcal, title, look], at) => ({ grade: at + 1, kcal, title, look, reached: reached[at] }))
}

export const levelOf = (person: number) => levelsOf(person).filter(({ reached }) => reached).length
