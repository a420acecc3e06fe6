import { html } from 'hono/html'
import { photoUrl } from '../api'
import type { CityEvent } from '../data/events/events'
import { pageLayout, linkRows, type LinkRow } from './layout'

/** What users can do on the page: film an attempt, let the camera count it, or enter for their school. */
const rowsOf = ({ id, meeting }: CityEvent): LinkRow[] => {
  const [project] = meeting!.projects
  const recording = { active_id: id, id: project!.id, title: project!.title, recording_time: project!.value }
  const launch = { type: '5', path: project!.jump, project_id: project!.id, title: project!.title, model: 0 }
  const counted = JSON.stringify({ ...launch, active_id: id, status: '1', unit: '1' })
  return [
    {
      text: '拍摄参赛视频',
      note: '把手机放稳，一分钟后自己报成绩',
      message: { action: 'chooseVideo', obj: JSON.stringify(recording) },
    },
    {
      text: '让手机来数',
      note: '不录视频，成绩直接上榜',
      message: {
        action: 'toSport',
        storage: { modelGoalTime: '01:00' },
        url: `/pages/sport/AIVideo?id=1&data=${encodeURIComponent(counted)}`,
      },
    },
    {
      text: '青少年云上跳绳赛',
      note: '学生看这里，为自己的班级跳',
      message: { action: 'navigateTo', url: '/pages/sportsmeeting/sportIndex?id=22' },
    },
    {
      text: '晨练打卡报名',
      note: '选学校和班级，二十一天一起练',
      message: { action: 'navigateTo', url: '/pages/sportsmeeting/customActivities/detail/index?id=13' },
    },
  ]
}

export const meetingPage = (event: CityEvent) =>
  pageLayout(
    event.title,
    html` <img src="${photoUrl(`${event.photo}-wide`)}" alt="" />
      <h1>${event.title}</h1>
      <p>${event.introduction}</p>
      ${linkRows(rowsOf(event))}`,
  )
