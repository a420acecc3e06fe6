import type { PanelState } from './panel-state'
import type { PointRecord, Signal } from './task'

/** Default values of a staff member's check-in at their post. */
export const blankCheckIn = {
  status: 0,
  /** 1 if the phone is near enough to the post to check in. */
  can_sign: 0,
  /** 1 if a photo is required. */
  is_photo: 0,
  /** The post. Without one, there is nothing to check in to. */
  point: undefined as PointRecord | [] | undefined,
  real_name: '',
  position_name: '',
  status_text: '',
  sign_time_text: '',
  sign_in_time_text: '',
}
export type CheckIn = typeof blankCheckIn
export interface CheckInPanelState extends PanelState {
  record?: CheckIn
}

interface Look {
  signal: Signal
  /** Text of the button. Without it there is no button, as nothing is left to do. */
  label?: string
  /** Colour of the post on the map, if it differs from that of the button. */
  map?: Signal
}

/** Button and colours of the check-in, by `status`. Status 0 is missing, as `can_sign` decides then. */
const looks: Partial<Record<number, Look>> = {
  1: { signal: 'grey', label: '已签到', map: 'blue' },
  2: { signal: 'red', label: '离岗申请' },
  3: { signal: 'red' },
}
export function lookOf({ status, can_sign }: CheckIn): Look {
  if (Number(status) !== 0) return looks[Number(status)] ?? { signal: 'blue', label: '签到打卡' }
  return Number(can_sign) === 1 ? { signal: 'blue', label: '签到打卡' } : { signal: 'orange', label: '路线导航' }
}

const colors: Partial<Record<number, string>> = { 0: '#D19C4F', 1: '#428FFC', 2: '#FF5E5E' }
export const stateColor = ({ status }: CheckIn, hasPoint: boolean) =>
  hasPoint ? (colors[Number(status)] ?? '#38C692') : colors[0]!

/** Sent by the card over the map when the user checks in. */
export const CHECK_IN_EVENT = 'signin'
