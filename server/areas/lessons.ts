import { endpoints, listOf, paged, refuse, say } from '../frame'
import { bookLesson, cancelLesson, finishLesson, lessonsOf, rateLesson, type Lesson } from '../world/instructors'
import { personOf } from '../world/people'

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

/** Booking an instructor, and what becomes of it. */
export default endpoints({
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
})
