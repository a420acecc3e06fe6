import { endpoints, paged, photoUrl, say } from '../../api'
import { courseCategories, courseOf, courses, type Course } from '../../data/training/courses'

const rowOf = ({ id, title, minutes, photo: name, fans }: Course) => ({
  id,
  title,
  cover: photoUrl(`${name}-wide`),
  totaltime: minutes,
  collections: fans.size,
})

/** Training videos, and the user's favourites. */
export default endpoints({
  'GET /api/v1/find/Sports_Course/clist': () => courseCategories.map(title => ({ title })),
  'GET /api/v1/find/Sports_Course/list': ({ fields }) => {
    const category = courseCategories[Number(fields.cid) - 1]
    return paged(courses.filter(course => !category || course.category === category).map(rowOf), fields)
  },
  'GET /api/v1/find/Sports_Course/detail': ({ user, fields }) => {
    const course = courseOf(Number(fields.id))
    return {
      ...rowOf(course),
      mycollections: course.fans.has(user.id),
      video_url: `/uploads/exercises/${course.video}.mp4`,
      tag1: course.often,
      tag2: course.equipment,
      tag3: course.wear,
      remark: course.remark,
    }
  },
  'GET /api/v1/find/Sports_Course/collection': ({ user, fields }) => {
    courseOf(Number(fields.id)).fans.add(user.id)
    return say('收藏成功')
  },
  'GET /api/v1/find/Sports_Course/cancelcollection': ({ user, fields }) => {
    courseOf(Number(fields.id)).fans.delete(user.id)
    return say('已取消收藏')
  },
  'GET /api/v1/find/Sports_Course/mycollections': ({ user, fields }) =>
    paged(
      courses
        .filter(({ fans }) => fans.has(user.id))
        .map(course => ({ scid: course.id, sports_course: rowOf(course) })),
      fields,
    ),
})
