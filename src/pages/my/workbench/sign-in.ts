import type { Desk } from './desk'
import type { PointRecord, Signal } from './task'

/** How somebody stands to their post, as the servers know it. */
export const blankSignIn = {
  status: 0,
  /** 1: near enough. */
  can_sign: 0,
  /** 1: a photo is wanted. */
  is_photo: 0,
  /** Without one there is nothing to sign in for. */
  point: undefined as PointRecord | [] | undefined,
  real_name: '',
  position_name: '',
  status_text: '',
  sign_time_text: '',
  sign_in_time_text: '',
}
export type SignIn = typeof blankSignIn
export interface SignInDesk extends Desk {
  record?: SignIn
}

interface Look {
  signal: Signal
  /** None: nothing can be done any more. */
  label?: string
  /** Of the map, where that is another. */
  map?: Signal
}

/** By `status`; while it is 0, `can_sign` decides. */
const looks: Partial<Record<number, Look>> = {
  1: { signal: 'grey', label: '已签到', map: 'blue' },
  2: { signal: 'red', label: '离岗申请' },
  3: { signal: 'red' },
}
export function lookOf({ status, can_sign }: SignIn): Look {
  if (Number(status) !== 0) return looks[Number(status)] ?? { signal: 'blue', label: '签到打卡' }
  return Number(can_sign) === 1 ? { signal: 'blue', label: '签到打卡' } : { signal: 'orange', label: '路线导航' }
}

const colors: Partial<Record<number, string>> = { 0: '#D19C4F', 1: '#428FFC', 2: '#FF5E5E' }
export const stateColor = ({ status }: SignIn, hasPoint: boolean) =>
  hasPoint ? (colors[Number(status)] ?? '#38C692') : colors[0]!

/** What the card over the map asks its page for. */
export const SIGN_IN_EVENT = 'signin'
