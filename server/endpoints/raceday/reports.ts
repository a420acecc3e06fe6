import { endpoints, listOf, paged, say, type EndpointCall, type Fields } from '../../api'
import { timeText } from '../../data/dates'
import { eventOf } from '../../data/events/events'
import { ownRunner } from '../../data/raceday/runners'
import {
  arbitrate,
  AS_RUNNER,
  reportEmergency,
  reportViolation,
  violationKinds,
  violationOf,
  violationsAt,
  violationStates,
  type Violation,
} from '../../data/raceday/reports'
import { dutyAt, placeIn } from '../../data/raceday/staff'
import { refuse } from '../../api'

const LEVELS = ['一般事件', '较大事件', '重大事件', '特别重大事件']
const ALL_STATES = '5'

const rowOf = (report: Violation) => ({
  id: report.id,
  match_id: report.event.id,
  per_type: report.as,
  status: report.state,
  status_text: violationStates[report.state],
  player_num: report.number,
  penalty_name: violationKinds.find(({ id }) => id === report.kind)?.title,
  createtime_text: timeText(report.time),
  vio_content: report.text,
  publisher_id: report.person,
})

const listed = (reports: Violation[], fields: Fields) => {
  const { status = ALL_STATES } = fields
  return paged(reports.filter(({ state }) => status === ALL_STATES || state === Number(status)).map(rowOf), fields)
}

/** Reads the fields that all forms for violations have. */
const reported = ({ user, fields }: Pick<EndpointCall, 'user' | 'fields'>) => ({
  person: user.id,
  number: fields.player_num?.trim().toUpperCase() ?? '',
  kind: Number(fields.pen_type),
  text: fields.vio_content?.trim() ?? '',
  images: listOf(fields.image),
  video: fields.videos ?? '',
  place: placeIn(fields),
})

/** Reports of violations, their arbitration, and emergencies. */
export default endpoints({
  'GET /addons/match/Combined/penaltyType': () => violationKinds.map(({ id, title }) => ({ id, penalty_name: title })),
  'POST /addons/match/Combined/violationSecurityPlayer': ({ user, fields }) => {
    const as = Number(fields.per_type)
    const { event } =
      as === AS_RUNNER ? ownRunner(user.id, { match: fields.match_id }).entry : dutyAt(user.id, fields.match_id)
    reportViolation({ event, as, ...reported({ user, fields }) })
    return say('举报已提交')
  },
  'GET /addons/match/Combined/violationPlayer': ({ user, fields }) =>
    listed(
      violationsAt(eventOf(Number(fields.match_id))).filter(({ person, as }) => person === user.id && as === AS_RUNNER),
      fields,
    ),
  // Referees see the reports of everybody, other staff only their own.
  'GET /addons/match/Combined/violationRecord': ({ user, fields }) => {
    const { event, class: duty } = dutyAt(user.id, fields.match_id)
    return listed(
      violationsAt(event).filter(({ person }) => duty === 'referee' || person === user.id),
      fields,
    )
  },
  'GET /addons/match/Combined/violationDetails': ({ user, fields }) => {
    const report = violationOf(fields.id)
    if (report.person !== user.id && dutyAt(user.id, report.event.id).class !== 'referee') refuse('举报不存在')
    const { images, video, arbitration, penalty } = report
    return { ...rowOf(report), image: { images }, videos: video, arb_content: arbitration, set_content: penalty }
  },

  'POST /addons/match/Combined/refereeAdd': ({ user, fields }) => {
    const { event, class: duty } = dutyAt(user.id, fields.match_id)
    if (duty !== 'referee') refuse('只有裁判可以发起仲裁')
    const arbitration = fields.arb_content?.trim() || refuse('仲裁内容不能为空')
    const report = reportViolation({ event, as: 2, ...reported({ user, fields }) })
    if (report.state === 0) arbitrate(report, true, arbitration)
    return say('仲裁已提交')
  },
  'POST /addons/match/Combined/violationAgree': ({ user, fields }) => {
    const report = violationOf(fields.id)
    if (dutyAt(user.id, report.event.id).class !== 'referee') refuse('只有裁判可以仲裁')
    arbitrate(report, fields.status === '1', fields.arb_content)
    return say('仲裁已提交')
  },

  'GET /addons/match/Combined/eventLv': () => LEVELS.map((level_name, at) => ({ level_num: at + 1, level_name })),
  'POST /addons/match/Combined/emergencyAdd': ({ user, fields }) => {
    const { event, seen, post } = dutyAt(user.id, fields.match_id)
    reportEmergency({
      event,
      person: user.id,
      level: LEVELS[Number(fields.level_num) - 1] ?? '',
      help: Number(fields.assist_num),
      text: fields.event_content ?? '',
      images: listOf(fields.image),
      video: fields.video ?? '',
      // If the phone sends no position, help goes to where the user was last seen, or to their post.
      place: placeIn(fields) ?? seen ?? post.place,
      address: fields.point_name ?? '',
    })
    return say('上报成功，指挥中心已收到')
  },
})
