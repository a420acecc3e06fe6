import { endpoints, photoUrl, refuse, say, type Fields } from '../../api'
import { samplePhoneNumber } from '../../data/city'
import { altitudeOf } from '../../map/places'
import { placeOf, type Place, type Point } from '../../map/ground'
import { dateText, minutesAfter, timeText } from '../../data/dates'
import { eventOf } from '../../data/events/events'
import type { Person } from '../../data/people/people'
import { bookKit, canBookKit, kitTimeOf, kitTimes } from '../../data/raceday/kit-times'
import { raceOf, races, stageOf, type Race, type RacePlace } from '../../data/raceday/races'
import { doStep, isDone, ownRunner, quit, runnersOf, serveRunner, type Runner } from '../../data/raceday/runners'
import { callForHelp } from '../../data/raceday/tasks'

const STATUS = { coming: 0, rollCall: 1, running: 3, over: 4 }

const own = (user: Person, { match_id, player_id }: Fields) =>
  ownRunner(user.id, { match: match_id, player: player_id })
const raceFor = ({ entry }: Runner) => raceOf(entry.event) ?? refuse('赛事不存在')

const degrees = ([lng, lat]: Place) => ({ lat, lng })
/** The field `longitude` holds latitude and longitude. */
const latitudeAndLongitude = (at: Point) => {
  const { lat, lng } = degrees(placeOf(at))
  return `${lat},${lng}`
}
const placeRecord = ({ title, at, text }: RacePlace) => ({
  title,
  address: title,
  longitude: latitudeAndLongitude(at),
  content: text,
})

/** One point in eight is enough to draw a course. */
const coarse = (course: Place[]) => course.filter((_, at) => at % 8 === 0 || at === course.length - 1)

function routeRecord({ course, spots }: Race) {
  return {
    all_spot: course.map(degrees),
    min_spot: coarse(course).map(degrees),
    spot: spots.map(({ id, title, place: [lng, lat], words }) => ({
      id,
      name: title,
      address: [lat, lng],
      content: words,
      image: '/static/workbench/marker2.png',
    })),
  }
}

function kitRecord(runner: Runner) {
  const { event } = runner.entry
  const mine = kitTimeOf(runner)
  const times = kitTimes(event)
  const days = [...new Set(times.map(({ date }) => date))]
  return {
    ...placeRecord(raceFor(runner).places.kit),
    collar_status: mine ? 1 : canBookKit(runner) ? 2 : 3,
    collar_times: days.map(date => ({
      date,
      time: times
        .filter(time => time.date === date)
        .map(({ time, left }) => {
          const isMine = mine?.date === date && mine.time === time
          return { time, num: `余${left}`, select: isMine ? 1 : left > 0 ? 2 : 3 }
        }),
    })),
  }
}

/** The code on the wall of a bag desk. It contains the id of the event. */
const BAG_DESK = /^deposit-(\d+)$/

function storeOwnBag(user: Person, fields: Fields) {
  const runner = own(user, fields)
  const [, match] = BAG_DESK.exec(fields.deposit_id ?? '') ?? []
  if (Number(match) !== runner.entry.event.id) refuse('寄存点错误')
  // If the runner scans the code again within a minute, the first reply got lost. The bag must not count as returned.
  const { bagIn: before } = runner.done
  if (!before || minutesAfter(before, 1) < new Date()) doStep(runner, before ? 'bagOut' : 'bagIn', user.id)
  const { bagIn, bagOut } = runner.done
  return {
    deposit: raceFor(runner).places.bags.title,
    number: runner.entry.number,
    savetime: bagIn ? timeText(bagIn) : '',
    gettime: bagOut ? timeText(bagOut) : '',
  }
}

const done = (runner: Runner, step: Parameters<typeof isDone>[1]) => (isDone(runner, step) ? 1 : 0)

/** The service desk in the app, where runners find everything about their race. */
export default endpoints({
  // The home tab uses this to announce a race that is under way.
  'GET /addons/match/Player/matchInfo': ({ user, fields: { match_id } }) => {
    const { entry } = ownRunner(user.id, { match: match_id })
    const { event, group } = entry
    return {
      match_id: event.id,
      match_title: event.title,
      game_status: STATUS[stageOf(event)],
      game_start_time: dateText(event.start),
      images: photoUrl(event.photo),
      batch_id: group.id,
      batch_name: group.title,
      distance: group.kilometres,
      player_id: entry.id,
      number: entry.number,
    }
  },
  'POST /addons/match/player/match': ({ user }) => ({
    rows: runnersOf(user.id).map(({ entry: { event } }) => ({ match_id: event.id, match: { title: event.title } })),
  }),
  'POST /addons/match/pass/service': ({ user, fields }) => {
    const runner = own(user, fields)
    return {
      material_receive_status: done(runner, 'kit'),
      personal_deposit_status: done(runner, 'bagIn'),
      record_status: done(runner, 'rollCall'),
      complete_material_receive_status: done(runner, 'finisher'),
      personal_back_status: done(runner, 'bagOut'),
    }
  },
  'POST /addons/match/Player/quit': ({ user, fields }) => {
    quit(own(user, fields))
    return say('退赛成功')
  },

  'GET /addons/match/route/getRoute': ({ fields: { batch_id } }) =>
    routeRecord(
      races.find(({ event }) => event.groups.some(({ id }) => id === Number(batch_id))) ?? refuse('路线不存在'),
    ),
  'GET /addons/match/weather/getWeather': ({ fields: { spot_id } }) => {
    const spot = races.flatMap(({ spots }) => spots).find(({ id }) => id === Number(spot_id)) ?? refuse('路线点不存在')
    return { icon: 0, temp: 12 - Math.round(altitudeOf(spot.place) / 100), aqi_text: '优' }
  },
  'POST /addons/match/help/create': ({ user, fields: { match_id, lng, lat, address } }) => {
    if (!Number(lng) || !Number(lat)) refuse('没有收到您的位置')
    const isHeard = callForHelp(eventOf(Number(match_id)), user.id, [Number(lng), Number(lat)], address)
    if (!isHeard) refuse('现在没有医疗人员在岗')
    return say('sos请求已发送')
  },

  'POST /addons/match/record/getRecordAddress': ({ user, fields }) =>
    placeRecord(raceFor(own(user, fields)).places.rollCall),
  'POST /addons/match/material/completePackInfo': ({ user, fields }) =>
    placeRecord(raceFor(own(user, fields)).places.finish),
  'POST /addons/match/material/materialInfo': ({ user, fields }) => kitRecord(own(user, fields)),
  'POST /addons/match/material/materialCollar': ({ user, fields }) => {
    const { collar_date: date = '', collar_time: time = '' } = fields
    bookKit(own(user, fields), { date, time })
    return say('预约成功')
  },
  'POST /addons/match/Deposit/getDepositInfo': ({ user, fields }) => {
    const { content: rule, ...place } = placeRecord(raceFor(own(user, fields)).places.bags)
    return { ...place, rule }
  },
  // Runners send the code of the bag desk, staff the code of the runner whom they serve.
  'POST /addons/match/Deposit/deposit': ({ user, fields }) => {
    if (fields.deposit_id) return storeOwnBag(user, fields)
    const { match_id: match, type, code, mode } = fields
    const isBack = mode === '2'
    const name = serveRunner(user.id, { match, type, code }, isBack ? 'bagOut' : 'bagIn')
    return say(`${name}：${isBack ? '取包成功' : '存包成功'}`)
  },
  'POST /addons/match/recovery/lists': ({ fields: { match_id } }) => {
    const place = raceOf(eventOf(Number(match_id)))?.places.finish.title
    return place ? RECOVERY.map(service => ({ ...service, address: service.address || `${place}旁` })) : []
  },
})

const RECOVERY = [
  {
    title: '赛后拉伸放松',
    content: '康复师一对一拉伸小腿、大腿和腰背，每人约20分钟。',
    address: '',
    phone: samplePhoneNumber(88_600_120),
    time: '完赛后至当天18:00',
  },
  {
    title: '冰敷与肌贴',
    content: '膝盖、脚踝酸痛时冰敷十分钟，需要时贴肌贴。',
    address: '',
    phone: samplePhoneNumber(88_600_121),
    time: '完赛后至当天18:00',
  },
  {
    title: '运动损伤门诊',
    content: '鹭洲医院运动医学科，凭号码布免挂号费。',
    address: '鹭洲医院一楼',
    phone: samplePhoneNumber(88_600_122),
    time: '赛后一周内 8:30-17:00',
  },
]
