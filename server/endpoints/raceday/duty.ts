import { endpoints, listOf, paged, photoUrl, refuse, say, replyWithBody, type Fields } from '../../api'
import { dateText, timeText } from '../../data/dates'
import { realNameOf, type Person } from '../../data/people/people'
import { stageOf } from '../../data/raceday/races'
import { reportEmergency } from '../../data/raceday/reports'
import {
  arrive,
  staffClasses,
  dutiesOf,
  dutyAt,
  isWithinPost,
  addLeave,
  placeIn,
  presenceOf,
  updateStaffPlace,
  type Duty,
  type DutyPost,
} from '../../data/raceday/staff'
import {
  actionOf,
  begin,
  complete,
  currentTask,
  isLate,
  otherHelpCallCount,
  taskOf,
  tasksOf,
  type Task,
} from '../../data/raceday/tasks'

const STATUS = { ahead: 1, running: 4, paused: 3, done: 0 }
const STATUS_TEXT = { ahead: '未开始', running: '执行中', paused: '已暂停', done: '已结束' }
const BUTTON = { go: 1, begin: 2, complete: 3, leave: 4, redo: 5 }
const PRESENCE = { missing: '未到岗', there: '已到岗', away: '离岗' }

const clock = (date: Date) => dateText(date).slice(11)

const rowOf = (task: Task) => ({
  id: task.id,
  status: STATUS[task.state],
  whether: Number(isLate(task)),
  start_time_text: clock(task.from),
  end_time_text: clock(task.to),
  content: task.content,
})

const pointOf = ({ id, title, place, scope }: DutyPost) => ({
  id,
  name: title,
  lng: place?.[0],
  lat: place?.[1],
  scope,
})

const recordOf = (task: Task) => ({
  ...rowOf(task),
  status_text: STATUS_TEXT[task.state],
  buttonStatus: BUTTON[actionOf(task)],
  point: pointOf(task.post),
})

/** The person on duty, as the workbench shows them. */
const staffRecord = (duty: Duty) => ({
  real_name: realNameOf(duty.person),
  personnel: `${duty.team} ${duty.post.title}`,
  status_text: PRESENCE[presenceOf(duty)],
  status_num: presenceOf(duty) === 'away' ? '2' : '1',
  check_in: Number(!!duty.arrived),
  class: staffClasses[duty.class],
  per_type: staffClasses[duty.class],
  medical_identity: Number(duty.class === 'medic'),
  match_image: photoUrl(duty.event.photo),
})

function seenAt(user: Person, fields: Fields) {
  const duty = dutyAt(user.id, fields.match_id)
  updateStaffPlace(duty, placeIn(fields))
  return duty
}

/** By `finish_sel`: what a doctor may request at the end of a task. A `help` of 2 doesn't call another doctor. */
const ASSISTANCE = [
  { text: '', help: 0 },
  { text: '需要AED协助', help: 2 },
  { text: '需要医疗站协助', help: 2 },
  { text: '需要救护车协助', help: 2 },
]

/** The work of staff on a race day. */
export default endpoints({
  'GET /addons/match/Combined/jurisdiction': ({ user }) =>
    dutiesOf(user.id).length ? replyWithBody({ code: '1', msg: '', data: null }) : refuse('您没有工作台权限'),
  'GET /addons/match/Combined/eventInformation': ({ user }) =>
    dutiesOf(user.id).map(({ id, event }) => ({ id, match: { id: event.id, title: event.title } })),

  'POST /addons/match/Combined/homePageInformation': ({ user, fields }) => {
    const duty = seenAt(user, fields)
    const task = currentTask(duty)
    const others = otherHelpCallCount(duty, task)
    return {
      ...(task && recordOf(task)),
      ...(task && others && { content: `${task.content}（另有${others}人求助，见任务列表）` }),
      ...staffRecord(duty),
      no_status: task ? '1' : '0',
    }
  },
  'POST /addons/match/Combined/trajectory': ({ user, fields }) => void seenAt(user, fields),
  'GET /addons/match/Combined/taskList': ({ user, fields }) => {
    const { status = '2', search = '' } = fields
    const wanted = tasksOf(dutyAt(user.id, fields.match_id)).filter(
      ({ state, content }) => (status === '2' || STATUS[state] === Number(status)) && content.includes(search),
    )
    return paged(wanted.map(rowOf), fields)
  },
  'GET /addons/match/Combined/taskDetails': ({ user, fields }) => {
    const task = taskOf(user.id, fields.id)
    updateStaffPlace(task.duty, placeIn(fields))
    return recordOf(task)
  },
  'POST /addons/match/Combined/buttonExecution': ({ user, fields }) => {
    const task = taskOf(user.id, fields.task_id)
    if (fields.buttonNum !== '3') return say(begin(task))
    complete(task)
    return say('任务已完成')
  },
  'POST /addons/match/help/handle': ({ user, fields }) => {
    const task = taskOf(user.id, fields.task_id)
    complete(task)
    const { text, help } = ASSISTANCE[Number(fields.finish_sel)] ?? refuse('请选择协助方式')
    if (!help) return say('任务已完成')
    const { event, seen: place } = task.duty
    const report = { person: user.id, level: '较大事件', text: `${task.content}。${text}`, images: [], video: '' }
    reportEmergency({ ...report, event, help, place, address: task.post.title })
    return say(`任务已完成，已通知指挥中心：${text}`)
  },

  'GET /addons/match/Combined/getSecuritySign': ({ user, fields }) => {
    const duty = seenAt(user, fields)
    const presence = presenceOf(duty)
    const [first, last] = [tasksOf(duty)[0], tasksOf(duty).at(-1)]
    return {
      status: stageOf(duty.event) === 'over' ? 3 : { missing: 0, there: 1, away: 2 }[presence],
      can_sign: Number(isWithinPost(duty.post, duty.seen)),
      is_photo: Number(duty.needsPhoto),
      point: pointOf(duty.post),
      real_name: realNameOf(user.id),
      position_name: `${duty.team} ${duty.post.title}`,
      status_text: PRESENCE[presence],
      sign_time_text: first && last ? `${clock(first.from)}-${clock(last.to)}` : '',
      sign_in_time_text: duty.arrived ? timeText(duty.arrived) : '',
    }
  },
  'POST /addons/match/Combined/violationSecuritySign': ({ user, fields }) => {
    arrive(seenAt(user, fields), fields.image)
    return say('签到成功')
  },
  'POST /addons/match/Combined/leaveApply': ({ user, fields }) => {
    const { match_id, start_time: from = '', end_time: to = '', content: reason = '', image } = fields
    addLeave(dutyAt(user.id, match_id), { from, to, reason, images: listOf(image) })
    return say('申请已提交')
  },
})
