import { v1 } from '@/core/api/v1'
import { parseRecord } from '@/core/api/records'
import { blankInstructorProfile, blankInstructorStats } from '../../fitnessInstructor/instructor'

const blank = {
  ...blankInstructorProfile,
  ...blankInstructorStats,
  is_set: false,
  /** 每周 or 每月 */
  service_date: '',
  /**
   * Days on which the instructor can be booked, separated by commas: weekdays, from 0 for Sunday, or days of the month.
   */
  service_dateitem: '',
  /** Hours from and until which the instructor can be booked, separated by a comma. The second may be missing. */
  service_dt: '',
  service_address: '',
  /** 1 if the instructor can't be booked at present. */
  on_duty: 0,
  suspend: {} as { status?: number | string; title?: string },
}
/** The user's own record as an instructor. */
export type OwnInstructor = typeof blank

/** Loads the user's record as an instructor. The servers refuse if the user isn't one. */
export const fetchOwnInstructor = async () => parseRecord(await v1.InstructorPipei(), blank)

export const numbersIn = (list: string) => String(list).split(',').filter(Boolean).map(Number)

export const weekdays = [...'日一二三四五六'].map(day => `周${day}`)
/** Names of the days of a month. The index is the day: 31 is 三十一日. */
export const monthDays = ['', '十', '二十', '三十'].flatMap(tens =>
  ['', ...'一二三四五六七八九'].map(day => `${tens}${day}日`),
)
export const daysText = (every: string, days: readonly number[]) =>
  days.map(day => (every === '每周' ? weekdays[day] : `${day}号`))
export const hoursText = (hours: readonly number[]) => hours.map(hour => `${hour}:00`).join('-')

/** State of an instructor's application to a gym. Any other, or none, means that they haven't applied. */
export const GYM_STATE = { asked: 0, attached: 1, refused: 2, free: 3 }
export const gymStates = ['审核中', '已挂职', '审核不通过', '申请挂职']
export function gymStateOf({ suspend: { status } }: OwnInstructor) {
  const state = Number(status === '' ? GYM_STATE.free : (status ?? GYM_STATE.free))
  return gymStates[state] ? state : GYM_STATE.free
}

/**
 * Default values of the gym that an instructor chooses. `asksAgain`: the instructor applies for this gym in place of
 * the last one.
 */
export const noGym = { asksAgain: false, id: 0, title: '' }
