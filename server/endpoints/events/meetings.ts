import { endpoints, open, paged, photoUrl, refuse, say, type Fields } from '../../api'
import { dayOf, unixSeconds, timeText } from '../../data/dates'
import { eventOf, events, stateOfEvent, type CityEvent, type Project } from '../../data/events/events'
import {
  daysInARow,
  daysOf,
  unlockMeeting,
  isOpenTo,
  meetingOf,
  projectOf,
  resultsIn,
  rankingIn,
  submitResult,
  submitResultVideo,
  type RankingRow,
} from '../../data/events/meetings'
import { personOf, type Person } from '../../data/people/people'
import { earnedAtMeetings } from '../../data/people/points'
import { enrol, pupilOf, pupils, schools, type Pupil } from '../../data/places/pupils'

const STATES = { coming: 0, running: 1, over: 2 }
const RULES = { best: 0, all: 1, either: 2 }
const TYPES = { timed: 1, counted: 2, total: 3 }

const iconOf = ({ jump }: Project) => jump && `/static/AI/move/${jump}.svg`
const countOf = (event: CityEvent) =>
  event.groups.reduce((sum, { entered }) => sum + entered, 0) + resultsIn(event).length
const rulesOf = ({ introduction }: CityEvent) =>
  `<p>${introduction}</p><ol><li>在活动时间内，每个项目可以多次挑战。</li><li>手机放稳，让全身进入画面，由手机计数。</li>` +
  '<li>每个项目每天的第一次挑战获得积分。</li><li>动作不标准不计数，请量力而行。</li></ol>'

const faceOf = (person: number) => {
  const { id, avatar, nickname } = personOf(person) ?? refuse('用户不存在')
  return { id, avatar, nickname }
}

const numbersOf = ({ project_id, number, duration, calories }: Fields) =>
  [Number(project_id), { count: Number(number), seconds: Number(duration), kcal: Number(calories) }] as const

const projectIn = (fields: Fields) => {
  const { event, projects } = meetingOf(Number(fields.activity_id ?? fields.act_id))
  return { event, project: projectOf(projects, Number(fields.project_id)) }
}

/** The rows of a ranking, and the user's own row with their place. */
function ranked<Row extends object>(ranking: RankingRow[], user: Person | undefined, rowOf: (row: RankingRow) => Row) {
  const own = ranking.findIndex(({ person }) => person === user?.id)
  return { rows: ranking.map(rowOf), own: own < 0 ? undefined : { ...rowOf(ranking[own]!), ranking: own + 1 } }
}

const clockRow =
  (event: CityEvent, { type }: Project) =>
  ({ person, count, seconds, points }: RankingRow) => ({
    fileid: person,
    avatar: faceOf(person).avatar,
    name: pupilOf(person, event)?.name ?? faceOf(person).nickname,
    clock_in_num: daysOf(person, event).length,
    num: type === 'counted' ? seconds : count,
    integral: points,
  })

const clockedIn = (user: Person, event: CityEvent) => ({
  clock_in_num: daysOf(user.id, event).length,
  cur_even_clock_in_num: daysInARow(user.id, event),
})

/** Schools with their grades and classes, each ranked by the number of days on which its pupils have trained. */
function schoolTree(event: CityEvent) {
  type Level = { name: string; children?: Level[] }
  const keys = ['school', 'grade', 'classes'] as const
  const levels = (nodes: Level[], within: Pupil[], above: string): object[] => {
    const key = keys[above ? above.split('-').length : 0]!
    const scored = nodes.map(({ name, children }, at) => {
      const inside = within.filter(pupil => pupil[key] === name)
      const days = inside.reduce((sum, { person }) => sum + daysOf(person, event).length, 0)
      const id = above + (above && '-') + (at + 1)
      return { id, name, score: days, children: levels(children ?? [], inside, id) }
    })
    const order = scored.map(({ score }) => score).sort((a, b) => b - a)
    return scored.map(node => ({ ...node, num: order.indexOf(node.score) + 1 }))
  }
  return levels(
    schools,
    pupils.filter(pupil => pupil.event === event),
    '',
  )
}

export default endpoints({
  'GET /api/v1/Activity/list': open(() => {
    const shown = events.filter(({ kind }) => kind === 'meeting' || kind === 'clockIn' || kind === 'puzzle')
    const rows = shown
      .map(event => ({
        id: event.id,
        type: event.kind === 'puzzle' ? 2 : 1,
        title: event.title,
        images: photoUrl(`${event.photo}-wide`),
        img: photoUrl(`${event.photo}-wide`),
        start_time: unixSeconds(event.start),
        end_time: unixSeconds(event.end),
        switch: event.meeting?.password ? 1 : 0,
        sign_up_open: event.kind === 'clockIn' || event.meeting?.page ? 1 : 0,
      }))
      .sort((a, b) => b.end_time - a.end_time)
    return say(String(shown.reduce((sum, event) => sum + countOf(event), 0)), rows)
  }),
  'GET /api/v1/Activity/detail': open(({ fields, user }) => {
    const { event, projects, counts, isFilmed, page } = meetingOf(Number(fields.id))
    const isIn = isOpenTo(event, user?.id)
    return {
      id: event.id,
      title: event.title,
      images: photoUrl(`${event.photo}-wide`),
      total: countOf(event),
      start_time: unixSeconds(event.start),
      end_time: unixSeconds(event.end),
      actstatus: STATES[stateOfEvent(event)],
      is_addup: RULES[counts],
      status: '1',
      activity_type: event.kind === 'clockIn' ? 1 : 0,
      user_pass_status: isIn ? 1 : 0,
      h5_url: page ?? '',
      ai_video_save: isFilmed ? 1 : 0,
      // If the event has a password, only users who have entered it see the projects.
      projects_array: (isIn ? projects : []).map(project => ({
        id: project.id,
        title: project.title,
        jump: project.jump,
        activity_icon: iconOf(project),
        iconimage: iconOf(project),
        unit: project.type === 'timed' ? '分钟' : '个',
        value: project.value,
      })),
      rule_content: rulesOf(event),
      share_title: event.title,
      share_cover: photoUrl(event.photo),
      share_remark: event.introduction,
    }
  }),
  'GET /api/v1/Activity/checkPassword': ({ user, fields }) => {
    unlockMeeting(user.id, eventOf(Number(fields.id)), fields.password)
  },
  'GET /api/v1/Activity/rankList': open(({ fields, user }) => {
    const { event, project } = projectIn(fields)
    if (!isOpenTo(event, user?.id)) refuse('请先输入参与密码')
    const { rows, own } = ranked(rankingIn(event, project, fields.is_total === '1'), user, row => ({
      ...faceOf(row.person),
      number: row.count,
      duration: row.seconds,
      integral: row.points,
    }))
    return { ...paged(rows, fields), user: own ?? null }
  }),
  'POST /api/v1/Activity/joinUserLog': () => say('记录成功'),
  'POST /api/v1/Activity/save': ({ user, fields }) => {
    submitResult(user.id, Number(fields.activity_id), ...numbersOf(fields))
    return say('保存成功')
  },
  'GET /api/v1/Activity/integralRecord': ({ user, fields }) =>
    paged(
      earnedAtMeetings(user.id)
        .sort((a, b) => b.time.getTime() - a.time.getTime())
        .map(({ amount, time }) => ({ integral: amount, createtime: unixSeconds(time) })),
      fields,
    ),
  'POST /api/v1/Activity_form/teenagersRanking': ({ user, fields }) => {
    const { event, projects } = meetingOf(Number(fields.activity_id))
    const own = pupilOf(user.id, event)
    const isMate = (pupil?: Pupil) =>
      !!pupil &&
      (!own ||
        (pupil.school === own.school &&
          pupil.grade === own.grade &&
          (fields.is_grade === '1' || pupil.classes === own.classes)))
    const ranking = rankingIn(event, projects[0]!, fields.is_total === '1')
    const mates = ranking.filter(({ person }) => isMate(pupilOf(person, event)))
    const { rows, own: mine } = ranked(mates, user, ({ person, count }) => {
      const { grade, classes, name: realname } = pupilOf(person, event)!
      // Half of the sample pupils have no avatar.
      return { avatar: person % 2 ? '' : faceOf(person).avatar, grade, classes, realname, number: count }
    })
    return { data: paged(rows, fields), userRanking: mine ?? null }
  },

  'POST /api/school/index/detail': open(({ fields, user }) => {
    const { event, projects } = meetingOf(Number(fields.act_id))
    return {
      title: event.title,
      images: photoUrl(`${event.photo}-wide`),
      total: countOf(event),
      start_time: unixSeconds(event.start),
      end_time: unixSeconds(event.end),
      state: STATES[stateOfEvent(event)],
      status: '1',
      is_addup: 1,
      rule_content: rulesOf(event),
      remark: rulesOf(event),
      AiProject: projects.map(project => ({
        id: project.id,
        title: project.title,
        activity_icon: iconOf(project),
        jump: project.jump,
        value: project.value,
        type: TYPES[project.type],
      })),
      userClockIn: user && { ...clockedIn(user, event), user: { nickname: user.nickname } },
    }
  }),
  'POST /api/school/Ranking/rankingList': open(({ fields, user }) => {
    const { event, project } = projectIn(fields)
    const ranking = rankingIn(event, project, project.type === 'total')
    const isMate = ({ person }: RankingRow) => {
      const pupil = pupilOf(person, event)
      return pupil?.school === fields.school && pupil?.grade === fields.grade && pupil?.classes === fields.classes
    }
    const shown = fields.if_layer === '1' ? ranking.filter(isMate) : ranking
    const { rows, own } = ranked(shown, user, clockRow(event, project))
    const placed = rows.map((row, at) => ({ ...row, ranking: at + 1 }))
    return { ...paged(placed, fields), userInfo: own ? [own] : [] }
  }),
  'POST /api/school/form/schoolList': open(({ fields }) => schoolTree(eventOf(Number(fields.act_id)))),
  'POST /api/school/form/add': ({ user, fields }) => {
    const { event } = meetingOf(Number(fields.act_id))
    const { name = '', school = '', grade = '', classes = '', student_number: number = '' } = fields
    if (!name || !number) refuse('报名信息不完整')
    enrol({ event, person: user.id, name, number, school, grade, classes })
    return say('报名成功')
  },
  'POST /api/school/Sport_Record/save': ({ user, fields }) => {
    const id = Number(fields.activity_id)
    submitResult(user.id, id, ...numbersOf(fields))
    return say('保存成功', { userClockIn: clockedIn(user, eventOf(id)) })
  },
  'POST /api/school/Sport_Record/getList': ({ user, fields }) =>
    paged(
      resultsIn(eventOf(Number(fields.act_id)), user.id)
        .reverse()
        .map(({ title, count, seconds, kcal, time }) => ({
          project_name: title,
          number: count,
          createtime: timeText(new Date(time * 1000)),
          duration: `${Math.floor(seconds / 60)}分${seconds % 60}秒`,
          calories: kcal,
        })),
      fields,
    ),
  'POST /api/school/Sport_Record/getDetail': ({ user, fields }) => {
    const { event, projects } = meetingOf(Number(fields.act_id))
    return projects.map(project => {
      const best = rankingIn(event, project, false).find(({ person }) => person === user.id)
      const isCounted = project.type === 'counted'
      return {
        title: project.title,
        type: TYPES[project.type],
        duration: best?.seconds ?? 0,
        number: best?.count ?? 0,
        unit: isCounted ? '秒' : '个',
      }
    })
  },
  'POST /api/school/Clock_In/getUser': ({ user, fields }) => clockedIn(user, eventOf(Number(fields.act_id))),
  'POST /api/school/Clock_In/getDateList': ({ user, fields }) => {
    const results = resultsIn(eventOf(Number(fields.act_id)), user.id)
    const days = new Map(results.map(({ time }) => [dayOf(new Date(time * 1000)), time]))
    return [...days.values()].map(createtime => ({ createtime }))
  },

  'POST /api/parending/form/form': ({ user, fields }) => {
    if (!(Number(fields.number) > 0)) refuse('请输入成绩')
    return say('提交成功', { synum: submitResultVideo(user.id, eventOf(Number(fields.paid)), fields.video) })
  },
})
