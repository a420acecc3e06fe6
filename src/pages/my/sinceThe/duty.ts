import { v1 } from '@/core/api/v1'
import { take } from '@/core/records'
import { blankDuty, blankProfile } from '../../fitnessInstructor/instructor'

const blank = {
  ...blankProfile,
  ...blankDuty,
  is_set: false,
  /** 每周 or 每月 */
  service_date: '',
  /** Weekdays from 0, which is Sunday, or days of the month, with commas. */
  service_dateitem: '',
  /** One whole hour or two, with commas. */
  service_dt: '',
  service_address: '',
  /** 1: nobody can book them for now. */
  on_duty: 0,
  suspend: {} as { status?: number | string; title?: string },
}
/** What an instructor's own pages know of them. */
export type Duty = typeof blank

/** Refused for whoever is no instructor. */
export const fetchDuty = async () => take(await v1.InstructorPipei(), blank)

export const numbersIn = (list: string) => String(list).split(',').filter(Boolean).map(Number)

export const weekdays = [...'日一二三四五六'].map(day => `周${day}`)
/** In words, each at the place of its number: 三十一日. */
export const monthDays = ['', '十', '二十', '三十'].flatMap(tens =>
  ['', ...'一二三四五六七八九'].map(day => `${tens}${day}日`),
)
export const daysText = (every: string, days: readonly number[]) =>
  days.map(day => (every === '每周' ? weekdays[day] : `${day}号`))
export const hoursText = (hours: readonly number[]) => hours.map(hour => `${hour}:00`).join('-')

/** Whether somebody belongs to a gym. Who never asked has another state, or none. */
export const GYM = { asked: 0, attached: 1, refused: 2, free: 3 }
export const gymStates = ['审核中', '已挂职', '审核不通过', '申请挂职']
export function gymStateOf({ suspend: { status } }: Duty) {
  const state = Number(status === '' ? GYM.free : (status ?? GYM.free))
  return gymStates[state] ? state : GYM.free
}

/** The gym that somebody chooses, and whether they give up another for it. */
export const noGym = { asksAgain: false, id: 0, title: '' }
