import { placeOf, type Place, type Point } from '../../map/ground'
import { dayOf, minutesAfter, momentOf } from '../dates'
import type { CityEvent } from '../events/events'

/** A video that prepares staff or volunteers for a race day. For now, all of them play the same file. */
export interface LessonVideo {
  title: string
  cover: string
  length: string
}

export const staffVideos: LessonVideo[] = [
  { title: '工作台怎么用：签到、任务和上报', cover: 'road-day-run-yue-2', length: '00:08' },
  { title: '遇到选手倒地，先做这三件事', cover: 'track-day-stretch-lu-3', length: '00:08' },
  { title: '路口封锁和解封的标准流程', cover: 'road-dawn-4', length: '00:08' },
]
export const volunteerVideos: LessonVideo[] = [
  { title: '第一次当志愿者：这一天会怎么过', cover: 'river-spring-walk-ye-5', length: '00:08' },
  { title: '水站怎么递水，选手不减速也能接到', cover: 'road-day-run-man-4', length: '00:08' },
]

/** A lesson at a place, some days before the race. */
export interface Lesson {
  title: string
  from: Date
  to: Date
  address: string
  place: Place
  /** What the lesson is about, as HTML. */
  text: string
}

const lesson = (
  event: CityEvent,
  days: number,
  hours: number,
  known: Omit<Lesson, 'from' | 'to' | 'place'> & { at: Point },
): Lesson => {
  const from = momentOf(`${dayOf(minutesAfter(event.start, -days * 24 * 60))} 19:00`)
  const { at, ...words } = known
  return { ...words, place: placeOf(at), from, to: minutesAfter(from, hours * 60) }
}

/** Lessons before a race. The group is 1 for staff, and 4 for volunteers. */
export const lessonsFor = (event: CityEvent, group: number): Lesson[] =>
  group === 1
    ? [
        lesson(event, 3, 2, {
          title: '赛道组集中培训',
          address: '鹭洲体育中心 二楼会议室',
          at: [2080, -1340],
          text: '<p>讲解路口封锁、锥桶摆放和应急车道。</p><p>请带上身份证，<b>现场领取对讲机</b>。</p>',
        }),
      ]
    : [
        lesson(event, 5, 2, {
          title: '志愿者岗前说明会',
          address: '望潮公园 志愿者之家',
          at: [-30, 320],
          text: '<p>认识你的小队长，领取雨衣和胸牌。</p><ul><li>岗位和站位 & 交接时间</li><li>遇到问题找谁</li><li>天气不好怎么办</li></ul>',
        }),
        lesson(event, 2, 1, {
          title: '心肺复苏实操',
          address: '鹭洲医院 一楼培训室',
          at: [1500, -900],
          text: '<p>每人练满五分钟，学会用 AED。100% 到场的小队有小礼物。</p>',
        }),
      ]
