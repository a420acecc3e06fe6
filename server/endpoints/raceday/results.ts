import { endpoints, refuse } from '../../api'
import { durationText, timeText } from '../../data/dates'
import { eventOf } from '../../data/events/events'
import { ownRunner } from '../../data/raceday/runners'
import { paceText } from '../../data/training/workouts'

/** A runner's result and certificate. The runner must first answer some questions about the race. */
export default endpoints({
  'POST /addons/match/Player/matchResult': ({ user, fields: { match_id: match, player_id: player } }) => {
    const { entry, hasAnsweredQuestions } = ownRunner(user.id, { match, player })
    const { result, event, group, number } = entry
    if (!result?.isFinished) refuse('还没有您的完赛成绩')
    if (!hasAnsweredQuestions) refuse('选手赛后反馈未完成')
    const { seconds, kilometres, time } = result
    const lines = {
      赛事: event.title,
      组别: group.title,
      号码: number,
      完赛时间: durationText(seconds),
      平均配速: `${paceText(kilometres, seconds).replace('’', "'")}"`,
      冲线时刻: timeText(time),
    }
    return {
      result_img_text: `/uploads/certificate-${entry.id}.png`,
      result_list: Object.entries(lines).map(([field_name, field_value]) => ({ field_name, field_value })),
    }
  },
  'GET /addons/match/Combined/gameFeedback': ({ fields, request }) => ({
    link: new URL(`/h5/questions?id=${eventOf(Number(fields.match_id)).id}`, request.url).href,
  }),
  'POST /addons/match/Combined/gameFeedbackComplete': ({ user, fields: { id: player } }) => {
    ownRunner(user.id, { player }).hasAnsweredQuestions = true
  },
})
