import { refuse } from '../../refusal'
import { dayOf } from '../dates'
import { nextId } from '../ids'
import { recordsOfPeople } from '../records'
import { exercises, trainings } from './exercises'
import { sampleUsers } from '../people/people'

/** One exercise of a plan, for some minutes or some repetitions. */
export interface Action {
  id: number
  project_id: number
  amount: number
  unit: '分' | '个'
}

export interface Plan {
  id: number
  category: number
  title: string
  /** From 1 to 5. */
  difficulty: number
  minutes: number
  remark: string
  photo: string
  actions: Action[]
}

/** A plan that a person has chosen to do every day. */
export interface PlanUnderWay {
  id: number
  person: number
  plan: Plan
}

export const planCategories = [
  { id: 1, title: '晨间' },
  { id: 2, title: '燃脂' },
  { id: 3, title: '力量' },
  { id: 4, title: '跑者' },
]

let lastId = 0
const action = (jump: string, amount: number, unit: Action['unit'] = '个'): Action => {
  const { project_id } = exercises.find(exercise => exercise.jump === jump)!
  return { id: ++lastId, project_id, amount, unit }
}

export const plans: Plan[] = [
  {
    id: 1,
    category: 1,
    title: '起床十分钟',
    difficulty: 1,
    minutes: 10,
    remark: '不用换衣服，做完去刷牙。',
    photo: 'room-dawn-stretch-man-2',
    actions: [action('jump3', 20), action('shoulderKnee3', 15), action('jump6', 1, '分')],
  },
  {
    id: 2,
    category: 2,
    title: '跳绳二十天',
    difficulty: 3,
    minutes: 20,
    remark: '从一分钟开始，每天多十个。',
    photo: 'room-day-jump-yuan-3',
    actions: [action('jump6', 1, '分'), action('jump6', 120), action('jump3', 40), action('jump6', 2, '分')],
  },
  {
    id: 3,
    category: 3,
    title: '膝盖喜欢的深蹲',
    difficulty: 2,
    minutes: 15,
    remark: '慢下去，稳起来。阿岳教练的顺序。',
    photo: 'room-day-squat-yue-6',
    actions: [action('shoulderKnee3', 20), action('jump3', 30), action('shoulderKnee3', 30)],
  },
  {
    id: 4,
    category: 4,
    title: '半马前一周',
    difficulty: 2,
    minutes: 12,
    remark: '少跑，早睡，把关节活动开。',
    photo: 'track-dawn-stretch-qing-3',
    actions: [action('jump3', 30), action('shoulderKnee3', 20), action('jump6', 60)],
  },
]

let activePlans: PlanUnderWay[] = []
/**
 * All plans that people have ever chosen, also those that they gave up. If a person chooses one again, what they have
 * done today still counts.
 */
const plansEverTaken = recordsOfPeople<PlanUnderWay>()

export const planOf = (id: number) => plans.find(plan => plan.id === id) ?? refuse('计划不存在')
export const plansOf = (person: number) => activePlans.filter(plan => plan.person === person)

/** An exercise is done for today if a training for it was stored today. */
export const isActionDone = (mine: PlanUnderWay, action: number) =>
  trainings.some(
    ({ purpose, time }) =>
      purpose.kind === 'plan' &&
      purpose.id === String(mine.id) &&
      purpose.project === action &&
      dayOf(new Date(time * 1000)) === dayOf(new Date()),
  )
export const isDone = (mine: PlanUnderWay) => mine.plan.actions.every(({ id }) => isActionDone(mine, id))

function take(person: number, plan: Plan) {
  const taken = plansEverTaken.find(mine => mine.person === person && mine.plan === plan)
  return taken ?? plansEverTaken[plansEverTaken.push({ id: nextId(plansEverTaken), person, plan }) - 1]!
}

/** Replaces a person's plans by those with the given ids. */
export function choosePlans(person: number, ids: number[]) {
  const chosen = [...new Set(ids.map(planOf))]
  activePlans = [...activePlans.filter(plan => plan.person !== person), ...chosen.map(plan => take(person, plan))]
}

/** The app sends neither time nor kilocalories of an exercise, so both are estimated. */
const SECONDS_PER_REPETITION = 2
const KCAL_PER_SECOND = 0.12

export function completeAction(person: number, id: number, action: number) {
  const mine = plansOf(person).find(plan => plan.id === id) ?? refuse('计划不存在')
  const { project_id, amount, unit } = mine.plan.actions.find(({ id }) => id === action) ?? refuse('训练项目不存在')
  // Already done: the app repeats its request if the reply gets lost.
  if (isActionDone(mine, action)) return
  const isTimed = unit === '分'
  const seconds = amount * (isTimed ? 60 : SECONDS_PER_REPETITION)
  trainings.push({
    person,
    project_id,
    title: exercises.find(exercise => exercise.project_id === project_id)!.title,
    count: isTimed ? Math.round(seconds / SECONDS_PER_REPETITION) : amount,
    seconds,
    kcal: Math.round(seconds * KCAL_PER_SECOND),
    time: Math.floor(Date.now() / 1000),
    purpose: { kind: 'plan', id: String(id), project: action },
  })
}

const { qing } = sampleUsers
choosePlans(qing.id, [2, 4])
const [rope] = plansOf(qing.id)
for (const { id } of rope!.plan.actions.slice(0, 2)) completeAction(qing.id, rope!.id, id)
