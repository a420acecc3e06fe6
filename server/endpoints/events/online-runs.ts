import { endpoints, open, parse, photoUrl, refuse, say, type Fields } from '../../api'
import type { Place } from '../../map/ground'
import { dateText } from '../../data/dates'
import { entrantCount } from '../../data/events/entries'
import { DECLARATION_TEXT, eventOf, stateOfEvent, type CityEvent } from '../../data/events/events'
import {
  addRun,
  addWalk,
  removeOpenWalk,
  KILOCALORIES_A_KILOMETRE,
  lengthOf,
  storeOpenWalk,
  onlineEntry,
  openWalkOf,
  walkedKilometres,
  type OpenWalk,
} from '../../data/events/online-runs'
import type { Person } from '../../data/people/people'
import { paceText } from '../../data/training/workouts'

const clock = (seconds: number) =>
  [seconds / 3600, (seconds / 60) % 60, seconds % 60].map(part => String(Math.floor(part)).padStart(2, '0')).join(':')

interface Spot {
  lat: number
  lng: number
  time: number
}

const isSpot = (spot?: Partial<Spot> | null) =>
  Math.abs(Number(spot?.lat)) <= 90 && Math.abs(Number(spot?.lng)) <= 180 && Number(spot?.time) > 0
const isStretch = (value: unknown): value is Spot[] => Array.isArray(value) && value.every(isSpot)

/** Reads the track that the app sends: its stretches between pauses. */
function readTrack(text = '') {
  const stretches = parse(Buffer.from(text, 'base64').toString() || '[]')
  if (!Array.isArray(stretches) || !stretches.every(isStretch)) refuse('轨迹数据不正确')
  return stretches
    .map(stretch =>
      stretch.map(({ lat, lng, time }) => ({ place: [Number(lng), Number(lat)] as Place, seconds: Number(time) })),
    )
    .filter(({ length }) => length)
}

const unfinishedRecord = (walk?: OpenWalk) => {
  const { seconds = 0, steps = 0, event = '' } = walk ?? {}
  const kilometres = walkedKilometres({ steps })
  return {
    time: seconds,
    step: steps,
    distance: kilometres.toFixed(2),
    speed: `${paceText(kilometres, seconds).replace('’', "'")}''`,
    kilocalorie: (kilometres * KILOCALORIES_A_KILOMETRE).toFixed(2),
    walk_type: walk ? 1 : '',
    match_id: event,
  }
}

/**
 * Saves the time and the steps of the user's unfinished walk or run, and returns them. A request without a time only
 * returns them.
 */
function report(user: Person, kind: 'walk' | 'run', { time, step, match_id = '' }: Fields) {
  if (time) storeOpenWalk(user.id, kind, { seconds: Number(time), steps: Number(step) || 0, event: match_id })
  return unfinishedRecord(openWalkOf(user.id, kind))
}

const statusOf = (event: CityEvent) => ({ coming: 0, running: 1, over: 2 })[stateOfEvent(event)]

/** Running and walking for an online event. */
export default endpoints({
  'POST /api/om/Match/formsuccess': ({ user, fields }) => {
    const { event, group, result, number } = onlineEntry(user.id, Number(fields.match_id))
    const { isCumulative, route, share = '' } = event.online ?? refuse('这不是线上赛')
    return {
      match: {
        title: event.title,
        cover: photoUrl(`${event.photo}-wide`),
        poster: photoUrl(event.photo),
        cate: { type: route ? 1 : 0 },
        affirms: DECLARATION_TEXT,
        is_number_book: 1,
      },
      match_status: statusOf(event),
      joinUserNum: entrantCount(event),
      is_ranking: 1,
      number_book: number,
      group: {
        id: group.id,
        match_id: event.id,
        title: group.title,
        km: group.kilometres,
        pass_standard: share,
        line_data: JSON.stringify(
          (route ?? []).map(({ place: [lng, lat], words }) => ({ lat, lng, retreat_rule: words })),
        ),
        line_address: event.place,
      },
      finish_type: isCumulative ? 1 : 0,
      user_kilometer: isCumulative ? Number((result?.kilometres ?? 0).toFixed(2)) : 0,
    }
  },
  'POST /api/om/Match/matchfinish': ({ user, fields }) => {
    const { event, group, result } = onlineEntry(user.id, Number(fields.match_id))
    const { kilometres, seconds, kcal, steps, time, isFinished } = result ?? refuse('还没有成绩')
    const timed = event.online?.isCumulative ? Math.min(kilometres, group.kilometres ?? 0) : kilometres
    return {
      match: { cover: photoUrl(`${event.photo}-wide`), title: event.title },
      match_status: statusOf(event),
      km: kilometres.toFixed(2),
      pace: `${paceText(timed, seconds).replace('’', "'")}''`,
      use_time: clock(seconds),
      calorie: kcal,
      steps,
      updatetime: dateText(time).slice(5, 16),
      status: isFinished ? '1' : '0',
      medal: isFinished
        ? { medal: { icon_image: photoUrl(`finisher-${group.kilometres}`), title: event.online?.medal } }
        : null,
      cert: isFinished ? { image: '' } : null,
    }
  },
  'POST /api/om/Match/outuser': ({ user, fields }) => {
    const { event, group } = onlineEntry(user.id, Number(fields.match_id))
    return { match: { title: event.title }, order: { group: { title: group.title, km: group.kilometres } } }
  },

  'POST /api/v2/Outdoor/saveCoordinateHistory': ({ user, fields }) => {
    const stretches = readTrack(fields.coordinate)
    const entry = onlineEntry(user.id, Number(fields.activity_id))
    const [first] = stretches[0] ?? refuse('没有收到轨迹')
    const began = first!.seconds * 1000
    // A run must have begun during the event, but may be sent later.
    if (began < entry.event.start.getTime() || began > entry.event.end.getTime()) refuse('不在比赛时间内')
    const id = addRun(entry, {
      began,
      // A phone's clock may be ahead, so an end in the future counts as now.
      ended: new Date(Math.min(stretches.at(-1)!.at(-1)!.seconds * 1000, Date.now())),
      kilometres: lengthOf(stretches) / 1000,
      seconds: Number(fields.time) || 0,
      steps: Number(fields.step) || 0,
      track: stretches.flat().map(({ place }) => place),
      passed: Number(fields.ncount) || 0,
    })
    return say('成绩已保存', id)
  },

  'GET /api/v2/Outdoor/saveCoordinate': ({ user, fields }) => report(user, 'walk', fields),
  'POST /api/v2/Outdoor/saveHistory': ({ user, fields }) => {
    const [seconds, steps] = [Number(fields.time) || 0, Number(fields.step) || 0]
    if (!steps) refuse('步数为0，无法保存')
    removeOpenWalk(user.id, 'walk')
    return say('保存成功', addWalk(user.id, { steps, seconds }).id)
  },
  'GET /api/v1/Outdoor/saveCoordinateStep': ({ user, fields }) => report(user, 'run', fields),
  'POST /api/v1/Outdoor/saveHistoryStep': ({ user, fields }) => {
    const entry = onlineEntry(user.id, Number(fields.match_id))
    if (stateOfEvent(eventOf(entry.event.id)) !== 'running') refuse('不在比赛时间内')
    const [seconds, steps] = [Number(fields.time) || 0, Number(fields.step) || 0]
    if (!steps) refuse('步数为0，无法保存')
    removeOpenWalk(user.id, 'run')
    const began = Date.now() - seconds * 1000
    return say('保存成功', addRun(entry, { began, kilometres: walkedKilometres({ steps }), seconds, steps, track: [] }))
  },
  'GET /api/v1/weather/getNowWeather': open(() => ({ aqi_value: 42, temp: 12, icon: 0 })),
})
