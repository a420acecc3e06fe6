import { endpoints, open, refuse, say, type Fields } from '../../api'
import { exercises, trainings, type TrainingRecord } from '../../data/training/exercises'
import type { Person } from '../../data/people/people'
import { completeAction } from '../../data/training/plans'
import { isOver, roomOf } from '../../data/training/rooms'

const catalogue = exercises.map(({ project_id, title, jump, describe, purpose, rules }) => ({
  id: project_id,
  project_id,
  title,
  jump,
  describe,
  iconimage: `/static/AI/move/${jump}.svg`,
  video2: `/uploads/exercises/${jump}.mp4`,
  purpose,
  rule: `<ol>${rules.map(rule => `<li>${rule}</li>`).join('')}</ol>`,
}))

/** Saves an exercise that the user has done before the camera. Each endpoint has its own names for the fields. */
function saveTraining(user: Person, kind: TrainingRecord['purpose']['kind'], id: string | undefined, fields: Fields) {
  const project_id = Number(fields.project_id)
  const training = {
    person: user.id,
    project_id,
    title:
      fields.sports_name ?? fields.project_name ?? exercises.find(row => row.project_id === project_id)?.title ?? '',
    count: Number(fields.sports_num ?? fields.number),
    seconds: Number(fields.sports_timenum ?? fields.duration ?? fields.time_cost),
    kcal: Number(fields.sports_heats ?? fields.calories),
    time: Math.floor(Date.now() / 1000),
    purpose: { kind, id },
  }
  if ([training.count, training.seconds, training.kcal].some(Number.isNaN)) refuse('成绩不完整')
  trainings.push(training)
  return say('保存成功')
}

export default endpoints({
  'GET /api/Ai_Task_Project/getAi': open(() => [{ title: '全部', data: catalogue }]),
  'GET /api/Ai_Task_Project/getAidetail': open(
    ({ fields }) => catalogue.find(({ id }) => id === Number(fields.id)) ?? refuse('没有这个训练'),
  ),

  'GET /api/Mytrain/recordsave': ({ user, fields }) => saveTraining(user, 'free', undefined, fields),
  'POST /api/Gym/addGym': ({ user, fields }) => {
    if (isOver(roomOf(fields.gym_id))) refuse('训练已经结束')
    return saveTraining(user, 'gym', fields.gym_id, fields)
  },
  'POST /api/spell/Spell/taskStatusSave': ({ user, fields }) => saveTraining(user, 'piece', fields.id, fields),
  'POST /api/v1/find/Sportsplan/planMySportsRecordSave': ({ user, fields }) => {
    completeAction(user.id, Number(fields.my_id), Number(fields.ai_id))
    return say('保存成功')
  },
})
