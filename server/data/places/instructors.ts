import { refuse } from '../../refusal'
import { dayOf, inDays, weekdayOf } from '../dates'
import { notify } from '../people/notices'
import { sampleUsers } from '../people/people'
import { venueOf, type Venue } from './venues'
import { nextId } from '../ids'
import { recordsOfPeople } from '../records'

/** When and where somebody gives lessons. */
export interface TeachingSchedule {
  every: '每周' | '每月'
  /** Weekdays from 0, which is Sunday, or days of the month. */
  days: number[]
  /** Time of the lessons, in whole hours: [18, 21] is from 18:00 to 21:00, and [18] is one hour. */
  hours: number[]
  place: string
  isOnDuty: boolean
}

export interface InstructorVideo {
  id: number
  title: string
  text: string
  cover: string
  video: string
}

/** A social sports instructor: somebody of the city who teaches others for nothing. */
export interface Instructor {
  id: number
  person: number
  level: string
  sport: string
  ages: string
  district: string
  scope?: TeachingSchedule
  /** The gym where the instructor teaches, or has applied to teach. */
  gym?: { venue: Venue; state: 'asked' | 'attached' | 'refused' }
  videos: InstructorVideo[]
  /** Totals of the earlier lessons, which aren't in `lessons`. */
  before: { hours: number; people: number; times: number }
}

export interface Lesson {
  id: number
  instructor: Instructor
  person: number
  mobile: string
  day: string
  /** 19:00-20:00 */
  time: string
  place: string
  /** An instructor needs this code from the pupil to cancel the lesson. */
  code: string
  state: 'open' | 'done' | 'cancelled'
  stars?: number
}

export const levels = ['国家级', '一级', '二级', '三级']
const PUPILS_PER_HOUR = 2

const { qing, yue, he, ye, gu, zhou, man, lu } = sampleUsers

let lastVideo = 0
const video = (title: string, cover: string, name: string): InstructorVideo => ({
  id: ++lastVideo,
  title,
  text: '',
  cover: `/uploads/${cover}.png`,
  video: `/uploads/${name}.mp4`,
})

export const instructors: Instructor[] = [
  {
    id: 1,
    person: yue.id,
    level: '国家级',
    sport: '健身',
    ages: '80后',
    district: '鹭洲区',
    scope: { every: '每周', days: [2, 4, 6], hours: [18, 21], place: '鹭洲体育中心 健身区', isOnDuty: true },
    gym: { venue: venueOf(6), state: 'attached' },
    videos: [
      video('深蹲：膝盖跟着脚尖走', 'room-day-squat-yue-wide-5', 'exercises/shoulderKnee3'),
      video('开合跳三十秒', 'room-dawn-jump-yue-wide-2', 'exercises/jump3'),
    ],
    before: { hours: 412, people: 963, times: 288 },
  },
  {
    id: 2,
    person: he.id,
    level: '一级',
    sport: '羽毛球',
    ages: '80后',
    district: '松陵区',
    scope: { every: '每周', days: [1, 3, 5, 0], hours: [19, 21], place: '学府羽毛球馆', isOnDuty: true },
    gym: { venue: venueOf(9), state: 'attached' },
    videos: [video('羽毛球步法：先把脚走对', 'hall-day-lunge-he-wide-6', 'badminton')],
    before: { hours: 265, people: 518, times: 190 },
  },
  {
    id: 3,
    person: ye.id,
    level: '二级',
    sport: '徒步',
    ages: '90后',
    district: '栖云区',
    scope: { every: '每周', days: [6, 0], hours: [8, 11], place: '栖云山步道驿站', isOnDuty: true },
    videos: [],
    before: { hours: 148, people: 702, times: 61 },
  },
  {
    id: 4,
    person: gu.id,
    level: '三级',
    sport: '骑行',
    ages: '70后',
    district: '东屿区',
    scope: { every: '每月', days: [5, 15, 25], hours: [9, 11], place: '东屿灯塔广场', isOnDuty: true },
    videos: [],
    before: { hours: 54, people: 130, times: 22 },
  },
  {
    id: 5,
    person: zhou.id,
    level: '三级',
    sport: '太极',
    ages: '50后',
    district: '鹭洲区',
    scope: { every: '每周', days: [1, 2, 3, 4, 5], hours: [7, 9], place: '望潮公园 银杏广场', isOnDuty: true },
    videos: [],
    before: { hours: 620, people: 214, times: 410 },
  },
  // A new instructor, who hasn't said yet when and where to teach.
  {
    id: 6,
    person: man.id,
    level: '三级',
    sport: '跑步',
    ages: '90后',
    district: '鹭洲区',
    videos: [],
    before: { hours: 0, people: 0, times: 0 },
  },
  {
    id: 7,
    person: lu.id,
    level: '二级',
    sport: '少儿游泳',
    ages: '00后',
    district: '鹭洲区',
    scope: { every: '每周', days: [3, 6, 0], hours: [16, 18], place: '望潮游泳馆 少儿池', isOnDuty: true },
    videos: [],
    before: { hours: 96, people: 174, times: 82 },
  },
]

/** The sports that instructors teach. Endpoints name a sport by its position here, from 1. */
export const taughtSports = [...new Set(instructors.map(({ sport }) => sport))]

const lessons = recordsOfPeople<Lesson>()

export const instructorOf = (id: number) =>
  instructors.find(instructor => instructor.id === id) ?? refuse('指导员不存在')
export const instructorByPerson = (person: number) => instructors.find(instructor => instructor.person === person)
export const lessonsOf = (person: number) => lessons.filter(lesson => lesson.person === person).reverse()
/** An instructor's lessons, the oldest first. */
export const lessonsBy = (instructor: Instructor) => lessons.filter(lesson => lesson.instructor === instructor)

/** The days of the next two weeks on which an instructor teaches, each with its hours. */
export function timesOf(instructor: Instructor) {
  const { scope } = instructor
  if (!scope?.isOnDuty) return []
  const [from = 0, to = from + 1] = scope.hours
  return Array.from({ length: 14 }, (_, at) => inDays(at + 1))
    .filter(date => scope.days.includes(scope.every === '每周' ? weekdayOf(date) : Number(dayOf(date).slice(-2))))
    .map(date => ({
      day: dayOf(date),
      times: Array.from({ length: Math.max(to - from, 1) }, (_, at) => {
        const time = `${from + at}:00-${from + at + 1}:00`
        return { time, isFull: pupilsAt(instructor, dayOf(date), time).length >= PUPILS_PER_HOUR }
      }),
    }))
}

const pupilsAt = (instructor: Instructor, day: string, time: string) =>
  lessons.filter(
    lesson =>
      lesson.instructor === instructor && lesson.day === day && lesson.time === time && lesson.state !== 'cancelled',
  )

export function bookLesson(person: number, id: number, wanted: Pick<Lesson, 'day' | 'time' | 'mobile'>) {
  const instructor = instructorOf(id)
  const { day, time } = wanted
  if (instructor.person === person) refuse('不能预约自己')
  const slot = timesOf(instructor)
    .find(date => date.day === day)
    ?.times.find(slot => slot.time === time)
  if (!slot) refuse('该时间不可预约')
  if (pupilsAt(instructor, day, time).some(lesson => lesson.person === person)) refuse('您已预约该时间')
  if (slot.isFull) refuse('该时间已约满')
  return addLesson(instructor, person, wanted)
}

function addLesson(instructor: Instructor, person: number, wanted: Pick<Lesson, 'day' | 'time' | 'mobile'>) {
  const id = nextId(lessons)
  const place = instructor.scope?.place ?? ''
  const lesson: Lesson = {
    ...wanted,
    id,
    instructor,
    person,
    place,
    code: String(1000 + ((id * 2741) % 9000)),
    state: 'open',
  }
  lessons.push(lesson)
  return lesson
}

const openLesson = (teacher: number, id: number) =>
  lessons.find(
    ({ id: other, instructor, state }) => other === id && instructor.person === teacher && state === 'open',
  ) ?? refuse('预约不存在或已结束')

export function finishLesson(teacher: number, id: number) {
  const lesson = openLesson(teacher, id)
  if (lesson.day > dayOf(new Date())) refuse(`还没到上课的日子：${lesson.day}`)
  lesson.state = 'done'
}

export function cancelLesson(teacher: number, id: number, code: string) {
  const lesson = openLesson(teacher, id)
  if (lesson.code !== code) refuse('预约码不正确')
  lesson.state = 'cancelled'
  const { person, day, time } = lesson
  notify(person, { title: '指导预约已取消', content: `<p>${day} ${time} 的指导已取消，欢迎预约其他时间。</p>` })
}

export function rateLesson(person: number, id: number, stars: number) {
  const lesson = lessons.find(lesson => lesson.id === id && lesson.person === person) ?? refuse('预约不存在')
  if (lesson.state !== 'done') refuse('完成预约后才能评分')
  if (lesson.stars) refuse('您已评过分')
  if (![1, 2, 3, 4, 5].includes(stars)) refuse('请选择评分')
  lesson.stars = stars
}

/** How much an instructor has taught so far, and their average rating. */
export function instructorStatsOf(instructor: Instructor) {
  const done = lessonsBy(instructor).filter(({ state }) => state === 'done')
  const stars = done.flatMap(({ stars }) => stars ?? [])
  const { hours, people, times } = instructor.before
  return {
    hours: hours + done.length,
    people: people + new Set(done.map(({ person }) => person)).size,
    times: times + done.length,
    stars: stars.length ? Math.round(stars.reduce((sum, one) => sum + one) / stars.length) : 5,
  }
}

export function setTeachingSchedule(instructor: Instructor, scope: TeachingSchedule) {
  const { every, days, hours, place } = scope
  const [from = NaN, to = from + 1] = hours
  const [first, last] = every === '每周' ? [0, 6] : [1, 31]
  if (!days.length || !days.every(day => Number.isInteger(day) && day >= first && day <= last)) refuse('请选择服务日期')
  if (!hours.every(Number.isInteger) || from < 0 || to <= from || to > 24) refuse('服务时间不正确')
  if (!place) refuse('请选择服务地点')
  instructor.scope = scope
}

/** Adds a video. It is shown at once, as nobody checks it. */
export function addInstructorVideo(instructor: Instructor, wanted: Omit<InstructorVideo, 'id'>) {
  if (!wanted.video || !wanted.cover || !wanted.title || !wanted.text) refuse('请填写完整')
  instructor.videos.unshift({ ...wanted, id: ++lastVideo })
}

export function applyToGym(instructor: Instructor, id: number) {
  const venue = venueOf(id)
  if (instructor.gym?.state === 'asked') refuse('申请正在审核中')
  instructor.gym = { venue, state: 'asked' }
}

const past = addLesson(instructors[1]!, qing.id, { day: dayOf(inDays(-6)), time: '19:00-20:00', mobile: qing.mobile })
past.state = 'done'
addLesson(instructors[1]!, qing.id, { day: dayOf(new Date()), time: '19:00-20:00', mobile: qing.mobile })
const [first] = timesOf(instructors[0]!)
addLesson(instructors[0]!, qing.id, { day: first!.day, time: first!.times[0]!.time, mobile: qing.mobile })
addLesson(instructors[0]!, man.id, { day: first!.day, time: first!.times[1]!.time, mobile: man.mobile })
