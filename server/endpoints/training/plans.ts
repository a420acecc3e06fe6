import { endpoints, listOf, paged, photoUrl, say } from '../../api'
import { exercises } from '../../data/training/exercises'
import {
  choosePlans,
  isActionDone,
  isDone,
  planCategories,
  planOf,
  plans,
  plansOf,
  type Plan,
} from '../../data/training/plans'

const rowOf = ({ id, title, photo: name, minutes, difficulty }: Plan) => ({
  id,
  title,
  bg: photoUrl(`${name}-wide`),
  totaltime: minutes,
  difficulty,
})

/** Training plans, and those that the user has chosen. */
export default endpoints({
  'GET /api/v1/find/Sportsplan/categoryList': ({ fields }) => paged(planCategories, fields),
  'POST /api/v1/find/Sportsplan/planList': ({ user, fields }) => {
    const category = Number(fields.cid)
    const mine = new Set(plansOf(user.id).map(({ plan }) => plan))
    const rows = plans.filter(plan => !category || plan.category === category)
    return paged(
      rows.map(plan => ({ ...rowOf(plan), is_my_plan: mine.has(plan) })),
      fields,
    )
  },
  'GET /api/v1/find/Sportsplan/planDetail': ({ user, fields }) => {
    const plan = planOf(Number(fields.id))
    const mine = plansOf(user.id).find(other => other.plan === plan)
    const data = plan.actions.map(({ id, project_id, amount, unit }) => {
      const { title, jump } = exercises.find(exercise => exercise.project_id === project_id)!
      return {
        id,
        plan_id: plan.id,
        project_id,
        title,
        number: amount,
        unit,
        icon_url: `/static/AI/move/${jump}.svg`,
        ai_url: jump,
        iscomplete: !!mine && isActionDone(mine, id),
      }
    })
    return {
      ...rowOf(plan),
      remark: plan.remark,
      number: data.length,
      ai: { data },
      my_id: mine?.id,
      iscomplete: !!mine && isDone(mine),
    }
  },
  'POST /api/v1/find/Sportsplan/planJoin': ({ user, fields }) => {
    choosePlans(user.id, listOf(fields.plan_id).map(Number))
    return say('加入成功')
  },
  'GET /api/v1/find/Sportsplan/planMyList': ({ user }) =>
    plansOf(user.id).map(({ id, plan }) => ({ id, pid: plan.id })),
})
