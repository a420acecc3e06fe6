import { v1 } from '@/core/api/v1'
import { parseList, parseRecord } from '@/core/api/records'

/** An exercise of a meeting. The one called 全部 stands for all of them together. */
export interface Project {
  id: number
  title: string
  activity_icon: string
  /** Name of the exercise's page. */
  jump: string
  /** 分钟: as many as possible in `value` minutes; 个: `value` of them as fast as possible. */
  unit: string
  value: number | string
}

export const isTimed = ({ unit }: Pick<Project, 'unit'>) => unit === '分钟'
export const isOverall = ({ title }: Pick<Project, 'title'>) => title === '全部'

const BLANK = {
  id: 0,
  title: '',
  images: '',
  /** How many times users have taken part in the meeting. */
  total: 0,
  start_time: 0,
  end_time: 0,
  /** 0: the best result counts. 1: all results are added up. 2: the viewer chooses one of both. */
  is_addup: 1,
  /** State of the meeting: 0 not begun, 1 running, 2 over. */
  actstatus: 0,
  status: '',
  projects_array: [] as Project[],
  rule_content: '',
  share_title: '',
  share_cover: '',
  share_remark: '',
  /** 1: the user has entered the meeting's password, or the meeting has none. */
  user_pass_status: 1,
  /** Address of the meeting's own web page, if there is one. */
  h5_url: '',
  /** 1: each result needs a video. */
  ai_video_save: 0,
}
export type Meeting = typeof BLANK

export async function fetchMeeting(id = ''): Promise<Meeting> {
  const meeting = parseRecord(await v1.GetActivityList({ id }), BLANK)
  return { ...meeting, projects_array: parseList(meeting.projects_array) }
}

/**
 * Title of a ranking's tab. If the meeting's `status` is 5, all tabs but the first also name the unit of the results.
 */
export const tabTitle = ({ status }: { status: number | string }, title: string, unit: string, at: number) =>
  at && String(status) === '5' ? `${title}(${unit})` : title

/** The rankings of a meeting, one for each exercise. */
export const boardsOf = ({ projects_array, status }: Pick<Meeting, 'projects_array' | 'status'>) =>
  projects_array.map((project, at) => ({
    project,
    title: tabTitle({ status }, project.title, isTimed(project) ? '分钟' : '个数', at),
  }))
