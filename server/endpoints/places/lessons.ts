import { endpoints, listOf, open, paged, refuse, say } from '../../api'
import {
  addInstructorVideo,
  instructorByPerson,
  applyToGym,
  bookLesson,
  cancelLesson,
  instructorStatsOf,
  finishLesson,
  instructorOf,
  instructors,
  lessonsBy,
  lessonsOf,
  levels,
  rateLesson,
  setTeachingSchedule,
  taughtSports,
  timesOf,
  type Instructor,
  type Lesson,
} from '../../data/places/instructors'
import { personOf } from '../../data/people/people'

const rowOf = ({ id, instructor, place, day, time, code, stars }: Lesson) => {
  const { identity, mobile } = personOf(instructor.person) ?? refuse('指导员不存在')
  return {
    id,
    instructor: { realname: identity?.realname, mobile },
    address: place,
    book_date: day,
    book_time: time,
    yycode: code,
    codeimg: '',
    score: stars ?? 0,
  }
}

const WEEKDAYS = [...'日一二三四五六']

const profileOf = ({ id, person, level, sport, ages, district }: Instructor) => {
  const { avatar, identity } = personOf(person) ?? refuse('指导员不存在')
  return {
    id,
    realname: identity?.realname,
    sex: identity?.sex,
    head_portrait: avatar,
    age_range: ages,
    levelsports: [{ title: level }, { title: sport }],
    area: district,
  }
}

const figuresOf = (instructor: Instructor) => {
  const { hours, people, times, stars } = instructorStatsOf(instructor)
  return { resumption_duration: hours, resumption_num: people, resumption_cishu: times, score: stars }
}

/** When and where an instructor teaches, as text. */
const scopeOf = ({ scope }: Instructor) => {
  if (!scope) return { service_date: '', service_dt: '', service_address: '' }
  const { every, days, hours, place } = scope
  const names = days.map(day => (every === '每周' ? `周${WEEKDAYS[day]}` : `${day}号`))
  return {
    service_date: `${every}：${names.join()}`,
    service_dt: hours.map(hour => `${hour}:00`).join('-'),
    service_address: place,
  }
}

const ownRecord = (person: number) => instructorByPerson(person) ?? refuse('您还不是社会体育指导员')

/** The app's numbers for the state of an instructor's application to a gym. 3 means that there is none. */
const GYM_STATES = { asked: 0, attached: 1, refused: 2 }
const LESSON_STATES = { open: 0, done: 1, cancelled: -1 }

/** Finding an instructor, and booking and completing their lessons. */
export default endpoints({
  'GET /api/v1/kvra/Instructor/getSports': open(() => ({
    level: levels.map(title => ({ title })),
    sports: taughtSports.map(title => ({ title })),
  })),
  'GET /api/v1/kvra/Instructor/list': open(({ fields }) => {
    const { area, sportsitem, level } = fields
    const sport = taughtSports[Number(sportsitem) - 1]
    const found = instructors.filter(
      each =>
        each.scope &&
        (!area || each.district === area) &&
        (!sportsitem || each.sport === sport) &&
        (!level || each.level === level),
    )
    return paged(found.map(profileOf), fields)
  }),
  'GET /api/v1/kvra/Instructor/detail': open(({ user, fields }) => {
    const instructor = instructorOf(Number(listOf(fields.id)[0]))
    const ismy = instructor.person === user?.id
    return { ...profileOf(instructor), ...figuresOf(instructor), ...scopeOf(instructor), ismy }
  }),
  'GET /api/v1/kvra/Instructor/bookDateData': open(({ fields }) => ({
    book_time: Object.fromEntries(
      timesOf(instructorOf(Number(fields.id))).map(({ day, times }) => [
        day,
        times.map(({ time, isFull }) => ({ time, is_reserve: Number(isFull) })),
      ]),
    ),
  })),
  'POST /api/v1/kvra/Instructor/videoList': open(({ fields }) =>
    paged(
      instructorOf(Number(fields.id)).videos.map(({ id, title, cover, video }) => ({
        id,
        title,
        cover_pathimage: cover,
        video_pathimage: video,
      })),
      fields,
    ),
  ),
  'POST /api/v1/kvra/Instructor/book': ({ user, fields: { iid, book_date = '', book_time, mobile = '' } }) => {
    const [time = ''] = listOf(book_time)
    bookLesson(user.id, Number(iid), { day: book_date, time, mobile })
    return say('预约成功')
  },
  'GET /api/v1/kvra/Instructor/myBook': ({ user, fields }) => {
    const wanted = fields.status === '1' ? 'done' : 'open'
    return paged(
      lessonsOf(user.id)
        .filter(({ state }) => state === wanted)
        .map(rowOf),
      fields,
    )
  },
  'GET /api/v1/kvra/Instructor/submitScore': ({ user, fields }) => {
    rateLesson(user.id, Number(fields.id), Number(fields.score))
    return say('评分成功')
  },
  'POST /api/v1/kvra/Instructor/instructorAdd': ({ user, fields }) => {
    finishLesson(user.id, Number(fields.id))
    return say('履职完成')
  },
  'GET /api/v1/kvra/Instructor/cancelBook': ({ user, fields: { id, code = '' } }) => {
    cancelLesson(user.id, Number(id), code)
    return say('取消成功')
  },

  'GET /api/v1/kvra/Instructor/pipei': ({ user }) => {
    const instructor = ownRecord(user.id)
    const { scope, gym, sport } = instructor
    return {
      ...profileOf(instructor),
      ...figuresOf(instructor),
      sportsitem: sport,
      is_set: !!scope,
      service_date: scope?.every ?? '',
      service_dateitem: scope?.days.join() ?? '',
      service_dt: scope?.hours.join() ?? '',
      service_address: scope?.place ?? '',
      // 0 means on duty.
      on_duty: scope?.isOnDuty ? 0 : 1,
      suspend: gym ? { status: GYM_STATES[gym.state], title: gym.venue.name } : { status: 3, title: '' },
    }
  },
  'POST /api/v1/kvra/Instructor/binding': ({ user, fields }) => {
    const { service_date, service_dateitem, service_dt, service_address = '', on_duty } = fields
    setTeachingSchedule(ownRecord(user.id), {
      every: service_date === '每月' ? '每月' : '每周',
      days: listOf(service_dateitem).map(Number),
      hours: listOf(service_dt).map(Number),
      place: service_address,
      isOnDuty: on_duty === '0',
    })
    return say('设置成功')
  },
  'GET /api/v1/kvra/Instructor/instructorBookRecord': ({ user, fields }) =>
    paged(
      lessonsBy(ownRecord(user.id)).map(({ id, person, mobile, place, day, time, state }) => ({
        id,
        nickname: personOf(person)?.nickname,
        mobile,
        address: place,
        book_date: day,
        book_time: time,
        status: LESSON_STATES[state],
      })),
      fields,
    ),
  'POST /api/v1/kvra/Instructor/temporaryGym': ({ user, fields }) => {
    applyToGym(ownRecord(user.id), Number(fields.business_id))
    return say('申请成功，等待审核')
  },
  'POST /api/v1/kvra/Instructor/updateVideo': ({ user, fields }) => {
    const { file = '', cover = '', title = '', content = '' } = fields
    addInstructorVideo(ownRecord(user.id), { video: file, cover, title, text: content })
    return say('上传成功')
  },
})
