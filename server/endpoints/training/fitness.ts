import { endpoints, paged, recordsOf, refuse } from '../../api'
import { dateText } from '../../data/dates'
import { abilitiesOf, addTest, testItems, testsOf, type FitnessTest } from '../../data/training/fitness'

const levelOf = (test: FitnessTest) => {
  const grades = abilitiesOf(test).slice(1)
  return grades.reduce((sum, { fraction }) => sum + fraction, 0) / grades.length
}
const verdictOf = (level: number) => (level >= 4 ? '体能很好' : level >= 2.5 ? '体能不错' : '还需加强')

/** The test of five exercises before the camera, and its reports. */
export default endpoints({
  'GET /api/tc_project/list': () =>
    testItems.map(({ project_id, jump, title, ability, timed, amount, how }) => ({
      path: jump,
      project_id,
      title,
      unit: timed ? 1 : 2,
      number: amount,
      video_path: `/uploads/exercises/${jump}.mp4`,
      cover_path: '',
      ability,
      description: how,
    })),
  'POST /api/tc_project/saveData': ({ user, fields }) => {
    const counts = new Map(recordsOf(fields.data).map(({ title = '', number }) => [title, Number(number)]))
    const { height, weight, sex = '' } = fields
    return { id: addTest({ person: user.id, height: Number(height), weight: Number(weight), sex, counts }).id }
  },
  'GET /api/tc_project/getHistoryList': ({ user, fields }) =>
    paged(
      testsOf(user.id).map(test => ({
        id: test.id,
        evaluation: verdictOf(levelOf(test)),
        create_data: dateText(test.time),
        height: test.height,
        weight: test.weight,
        sex: test.sex,
        data: abilitiesOf(test),
      })),
      fields,
    ),
  'GET /api/tc_project/detail': ({ user, fields }) => {
    const test = testsOf(user.id).find(({ id }) => id === Number(fields.id)) ?? refuse('没有这份报告')
    const level = levelOf(test)
    return {
      description: `${verdictOf(level)}。看看下面哪一项最低，从它开始练。`,
      percentage: `${Math.round(level * 19)}%`,
      data: abilitiesOf(test),
    }
  },
})
