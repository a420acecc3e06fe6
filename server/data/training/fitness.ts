import { refuse } from '../../refusal'
import { inDays } from '../dates'
import { nextId } from '../ids'
import { recordsOfPeople } from '../records'
import { sampleUsers } from '../people/people'

/** An exercise of the fitness test. `ability` is what it tests, and `best` the count that gets full marks. */
export interface TestItem {
  project_id: number
  jump: string
  title: string
  ability: string
  timed: boolean
  /** Minutes if `timed`, otherwise the number of repetitions. */
  amount: number
  best: number
  how: string
  advice: string
}

const item = (project_id: number, jump: string, title: string, ability: string) => ({
  project_id,
  jump,
  title,
  ability,
})

export const testItems: TestItem[] = [
  {
    ...item(6, 'shoulderKnee3', '深蹲', '下肢肌力'),
    ...{ timed: true, amount: 1, best: 40 },
    how: '侧对手机，双手平举。一分钟里蹲得越多越好，每次都站直。',
    advice: '每周练两次深蹲和弓步，上楼时多走楼梯。',
  },
  {
    ...item(8, 'shoulder', '俯卧撑', '上肢肌力'),
    ...{ timed: true, amount: 1, best: 30 },
    how: '手机放在身体侧面。身体成一条直线，撑起计一个。',
    advice: '从靠墙俯卧撑开始，每周加两个。',
  },
  {
    ...item(29, 'support', '平板支撑', '核心耐力'),
    ...{ timed: true, amount: 1, best: 60 },
    how: '前臂撑地，腰不要塌。保持住，每一秒计一个。',
    advice: '每天撑三次，每次比昨天多五秒。',
  },
  {
    ...item(51, 'oneLeg', '闭眼单腿站立', '平衡力'),
    ...{ timed: true, amount: 1, best: 50 },
    how: '双臂侧平举，抬起一只脚，闭上眼睛。脚落地就停止计数。',
    advice: '刷牙时单腿站，左右各一分钟。',
  },
  {
    ...item(0, 'sittingForward', '坐姿体前屈', '柔韧性'),
    ...{ timed: true, amount: 1, best: 45 },
    how: '侧对手机坐下，双腿伸直，双手向前够脚尖。',
    advice: '睡前拉伸大腿后侧，每次半分钟。',
  },
]

export interface FitnessTest {
  id: number
  person: number
  time: Date
  height: number
  weight: number
  sex: string
  /** By the exercise's title: the count that was reached. */
  counts: Map<string, number>
}

const tests = recordsOfPeople<FitnessTest>()
export const testsOf = (person: number) => tests.filter(test => test.person === person).reverse()

export function addTest(test: Omit<FitnessTest, 'id' | 'time'>, time = new Date()) {
  if (!(test.height > 0 && test.weight > 0)) refuse('请填写身高体重信息')
  if (testItems.some(({ title }) => !(test.counts.get(title)! >= 0))) refuse('测试还没有完成')
  const kept = { ...test, id: nextId(tests), time }
  tests.push(kept)
  return kept
}

/** Grades a person's weight for their height: 2 too light, 3 right, 4 heavy, 5 too heavy. */
function bodyGrade({ height, weight }: FitnessTest) {
  const bmi = weight / (height / 100) ** 2
  return 2 + [18.5, 24, 28].filter(limit => bmi >= limit).length
}

export function abilitiesOf(test: FitnessTest) {
  const body = { title: '身体机能', copywriting: '按身高和体重算出。规律吃饭，每天走一走。', fraction: bodyGrade(test) }
  const others = testItems.map(({ title, ability, best, advice }) => ({
    title: ability,
    copywriting: advice,
    fraction: Math.min(5, 1 + Math.floor((4 * test.counts.get(title)!) / best)),
  }))
  return [body, ...others]
}

const { qing } = sampleUsers
const addSampleTest = (days: number, ...reached: number[]) =>
  addTest(
    {
      ...{ person: qing.id, height: 168, weight: 56, sex: '女' },
      counts: new Map(testItems.map(({ title }, at) => [title, reached[at]!])),
    },
    inDays(-days, '7:10'),
  )
addSampleTest(60, 18, 6, 30, 12, 34)
addSampleTest(14, 27, 11, 44, 20, 40)
