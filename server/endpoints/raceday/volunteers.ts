import { endpoints, photoUrl, refuse, say } from '../../api'
import { placeOf } from '../../map/ground'
import { dateText } from '../../data/dates'
import type { Volunteer } from '../../data/events/entries'
import { eventOf } from '../../data/events/events'
import { raceOf } from '../../data/raceday/races'
import {
  claimPoints,
  claimSubsidy,
  issueVolunteerCertificate,
  eventsToHelp,
  testScoresAt,
  hasClaimed,
  isVolunteerCertificateIssued,
  PASS_MARK,
  revokeSubsidy,
  pastServices,
  subsidiesAt,
  subsidyKinds,
  type Subsidy,
} from '../../data/raceday/volunteering'

const picture = ({ id }: Volunteer) => `/uploads/thanks-${id}.png`

const STATUS: Record<Subsidy['state'], [number, string]> = {
  asked: [1, '待审核'],
  granted: [2, '已通过'],
  refused: [3, '未通过'],
  revoked: [4, '已撤回'],
}

/** The work of volunteers, and their points, certificates and subsidies. */
export default endpoints({
  'GET /addons/match/match_user/my_match': ({ user }) => ({
    rows: eventsToHelp(user.id).map(({ id, title }) => ({ match_id: id, title })),
  }),
  'GET /addons/match/match_user/my_match_history': ({ user }) => ({
    rows: pastServices(user.id).map(volunteer => ({
      match_id: volunteer.event.id,
      match_name: volunteer.event.title,
      cover: photoUrl(volunteer.event.photo),
      game_start_time: dateText(volunteer.event.start),
      city: `Quenlo市 ${volunteer.event.place}`,
      integral_status: hasClaimed(volunteer) ? '已领取' : '未领取',
    })),
  }),
  'POST /addons/match/match_user/get_match_integral': ({ user, fields }) =>
    say(`领取成功，获得${claimPoints(user.id, Number(fields.match_id))}积分`),
  'GET /addons/match/match_vol_achievement/my_achievement': ({ user, fields }) => ({
    rows: testScoresAt(user.id, eventOf(Number(fields.match_id))).map(({ title, score, time }) => ({
      train_name: title,
      createtime: dateText(time),
      achievement: `${score}分`,
      status: score >= PASS_MARK ? '通过' : '未通过',
    })),
  }),
  'GET /addons/match/match_vol_certificate/my_certficate': ({ user }) => ({
    rows: pastServices(user.id).map(volunteer => ({
      match_id: volunteer.event.id,
      title: volunteer.event.title,
      result_img_text: isVolunteerCertificateIssued(volunteer) ? picture(volunteer) : '',
      templateimg: '/uploads/thanks-0.png',
    })),
  }),
  'POST /addons/match/match_vol_certificate/info': ({ user, fields }) => ({
    result_img_text: picture(issueVolunteerCertificate(user.id, Number(fields.match_id))),
  }),
  'GET /addons/match/match_vol_material/info': ({ fields }) => {
    const { title, at, text } = raceOf(eventOf(Number(fields.match_id)))?.places.helpers ?? refuse('暂无物资领取信息')
    const [lng, lat] = placeOf(at)
    // The field `longitude` holds latitude and longitude.
    return { address: title, longitude: [lat, lng], content: text }
  },

  'GET /addons/match/match_vol_subsidy/list': ({ user, fields }) => ({
    rows: subsidiesAt(user.id, eventOf(Number(fields.match_id))).map(subsidy => ({
      id: subsidy.id,
      happen_date: subsidy.day,
      type_text: subsidyKinds[subsidy.kind - 1],
      amount: subsidy.yuan.toFixed(2),
      voucher_img: subsidy.voucher,
      voucher_img_text: subsidy.voucher,
      content: subsidy.reason,
      createtime: dateText(subsidy.time),
      status: STATUS[subsidy.state][0],
      status_text: STATUS[subsidy.state][1],
    })),
  }),
  'POST /addons/match/match_vol_subsidy/create': ({ user, fields }) => {
    const { match_id, happen_date: day = '', type, amount, voucher_img: voucher = '', content: reason = '' } = fields
    const event = eventsToHelp(user.id).find(({ id }) => id === Number(match_id)) ?? refuse('您不是这场赛事的志愿者')
    claimSubsidy({ event, person: user.id, day, kind: Number(type), yuan: Number(amount), voucher, reason })
    return say('提交成功')
  },
  'POST /addons/match/match_vol_subsidy/undo': ({ user, fields }) => {
    revokeSubsidy(user.id, Number(fields.id))
    return say('撤回成功')
  },
})
