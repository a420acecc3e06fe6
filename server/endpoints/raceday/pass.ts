import { renderSVG } from 'uqr'
import { endpoints, refuse, say, type Fields } from '../../api'
import { dateText, dayOf, timeText } from '../../data/dates'
import type { Person } from '../../data/people/people'
import { addCompanion, companionsOf, possibleTicketHolders, removeCompanion } from '../../data/raceday/companions'
import {
  addHealthDocument,
  reportHealth,
  healthReportOf,
  healthReportsOf,
  healthDays,
  healthDocumentsOf,
  healthOf,
  stateOfDocument,
} from '../../data/raceday/health'
import { givePass, runnersOf } from '../../data/raceday/runners'
import { bindTicket, ticketsOf } from '../../data/raceday/tickets'

const AUDITS = { waiting: 0, agreed: 1, refused: 2 }

const codePicture = (text: string) =>
  `data:image/svg+xml,${encodeURIComponent(renderSVG(text, { ecc: 'M', border: 0 }))}`

/** The app's numbers for the state of a day in the health calendar. */
const DAYS = { today: 0, well: 1, ill: 2, missed: 3, coming: 4 }

function dayRecord(user: Person, date: Date) {
  const day = dayOf(date)
  const known = healthReportOf(user.id, day)
  const today = dayOf(new Date())
  const state = known
    ? known.isAbnormal
      ? 'ill'
      : 'well'
    : day === today
      ? 'today'
      : day < today
        ? 'missed'
        : 'coming'
  return {
    date: day.slice(5),
    full_date: timeText(date),
    clock_status: DAYS[state],
    data: known && {
      temperature: known.temperature,
      address: known.address,
      abnormal_condition: known.symptoms,
    },
  }
}

const handedIn = (user: Person, { image, test_image = image, date, test_time = date }: Fields) => ({
  person: user.id,
  image: test_image ?? '',
  time: test_time ?? '',
})

/** The pass that runners show at the gate, with its companions, tickets and health records. */
export default endpoints({
  'POST /addons/match/pass/info': ({ user }) => {
    const { isWell, today, test, vaccine } = healthOf(user.id)
    const isBound = ticketsOf(user.id).some(({ holder }) => holder?.card === user.identity?.card)
    return {
      ticket_status: Number(isBound),
      health_info: { mzt: isWell ? '绿码' : '黄码', health_status: isWell ? '未见异常' : '体温异常' },
      acid_info: { acid_status: test?.text ?? '未检测' },
      vaccine_info: { vaccine_status: vaccine ? '已接种' : '无数据', date_text: vaccine?.time ?? '' },
      clock_info: {
        status: today ? Number(today.isAbnormal) : 2,
        clock_status: !today ? '今日未打卡' : today.isAbnormal ? '体温异常' : '今日已打卡',
      },
    }
  },
  'POST /addons/match/pass_code/create': ({ user }) => {
    // Runners who have entered with a passport can't verify their identity, so an entry is enough.
    if (!user.identity?.isMatched && !runnersOf(user.id).length) refuse('请先完成实名认证')
    const { code } = givePass(user.id)
    return { code, code_url: codePicture(code) }
  },

  'POST /addons/match/pass_together/list': ({ user }) => ({
    rows: companionsOf(user.id).map(({ id, realname, isProven, isWell }) => ({
      id,
      auth: { realname, status: Number(isProven) },
      health_status: Number(isWell),
    })),
  }),
  'POST /addons/match/pass_together/create': ({ user, fields }) => {
    addCompanion(user.id, fields.auth_id)
    return say('添加成功')
  },
  'POST /addons/match/pass_together/delete': ({ user, fields }) => {
    removeCompanion(user.id, Number(fields.id))
    return say('删除成功')
  },

  'POST /addons/match/pass_ticket/list': ({ user }) => ({
    rows: ticketsOf(user.id).map(({ number, event, category, session, holder }) => ({
      url: codePicture(number),
      title: event.title,
      category,
      play_time: dateText(event.start),
      play_court: event.place,
      play_number: session,
      number,
      bind_name: holder?.realname ?? '',
    })),
  }),
  'POST /addons/match/pass_ticket/select_user': ({ user }) => ({
    rows: possibleTicketHolders(user.id).map(auth => ({ auth })),
  }),
  'POST /addons/match/pass_ticket/bind': ({ user, fields: { number, card } }) => {
    bindTicket(user.id, number, card)
    return say('绑定成功')
  },

  'POST /addons/match/pass_acid/list': ({ user }) => ({
    rows: healthDocumentsOf(user.id, 'test').map(document => ({
      audit_status: AUDITS[stateOfDocument(document)],
      report_id: '',
      test_image: document.image,
      test_time_text: document.time,
      check_result: document.text || '未识别',
    })),
  }),
  'POST /addons/match/pass_acid/create': ({ user, fields }) => {
    const { ocr_name: name = '', ocr_check_result: text = '' } = fields
    addHealthDocument({ kind: 'test', ...handedIn(user, fields), name, text })
    return say('提交成功')
  },
  'POST /addons/match/pass_vaccine/list': ({ user }) => ({
    rows: healthDocumentsOf(user.id, 'vaccine').map(document => ({
      audit_status: AUDITS[stateOfDocument(document)],
      date_text: document.time,
      times: document.text,
    })),
  }),
  'POST /addons/match/pass_vaccine/create': ({ user, fields }) => {
    const { ocr_name: name = '', times: text = '' } = fields
    addHealthDocument({ kind: 'vaccine', ...handedIn(user, fields), name, text })
    return say('提交成功')
  },
  'POST /addons/match/pass_verify/list': ({ user }) => ({
    rows: healthDocumentsOf(user.id).map(document => ({
      type: { test: '核酸检测报告', vaccine: '疫苗接种记录' }[document.kind],
      time_text: dateText(document.sent),
      status: AUDITS[stateOfDocument(document)],
    })),
  }),

  'POST /addons/match/pass_health_clock/list': ({ user }) => ({
    clock_days: healthReportsOf(user.id).length,
    rows: healthDays().map(date => dayRecord(user, date)),
  }),
  'POST /addons/match/pass_health_clock/create': ({ user, fields }) => {
    const { time = '', temperature = '', status, abnormal_condition: symptoms = '', address = '' } = fields
    reportHealth({
      person: user.id,
      day: time.slice(0, 10),
      temperature,
      isAbnormal: status === '1',
      symptoms,
      address,
    })
    return say('打卡成功')
  },
})
