import { isThere } from '@/core/records'
import { usePage } from '@/platform/pages'
import type { Point } from '@/ui/maps/geometry'
import { useDesk, type Desk } from './desk'

/** Where somebody on duty stands. */
export interface PointRecord {
  id: number
  name: string
  /** Numbers may come as text. */
  lat: number | string
  lng: number | string
  /** So near (m) counts as there. */
  scope: number | string
}

/** What somebody on duty has to do. The servers decide how it stands, and which one action it offers. */
export const blankTask = {
  id: 0,
  status: 0,
  status_text: '',
  buttonStatus: 0,
  /** 1: late. */
  whether: 0,
  start_time_text: '',
  end_time_text: '',
  content: '',
  /** An empty list where there is none. */
  point: undefined as PointRecord | [] | undefined,
}
export type DutyTask = typeof blankTask

export type Signal = 'red' | 'orange' | 'blue' | 'grey'

/** As road signs: words on them are dark. */
export const signals: Record<Signal, { color: string; marker: string }> = {
  orange: { color: '#F99138', marker: '/static/workbench/marker1.png' },
  blue: { color: '#467EFF', marker: '/static/workbench/marker2.png' },
  red: { color: '#F14646', marker: '/static/workbench/marker3.png' },
  grey: { color: '#CCCBCE', marker: '/static/workbench/marker2.png' },
}

export const GO = 1
export const SIGN_IN = 2
export const COMPLETE = 3
export const LEAVE = 4
export const REDO = 5

/** By `buttonStatus`. Another value offers nothing, and leaves the map as it is. */
const buttons: Partial<Record<number, { label: string; signal: Signal }>> = {
  [GO]: { label: '路线导航', signal: 'orange' },
  [SIGN_IN]: { label: '任务签到', signal: 'blue' },
  [COMPLETE]: { label: '任务完成', signal: 'blue' },
  [LEAVE]: { label: '离岗申请', signal: 'red' },
  [REDO]: { label: '重新执行', signal: 'orange' },
}

export function buttonOf({ buttonStatus, whether }: DutyTask) {
  const button = buttons[Number(buttonStatus)]
  return button && { ...button, signal: Number(whether) === 1 ? ('red' as const) : button.signal }
}

const stamps: Partial<Record<number, string>> = { 1: 'noStart', 3: 'pause', 4: 'starting' }
export const stampOf = (status: number | string) => `/static/my/workbench/${stamps[Number(status)] ?? 'end'}.png`

export type DutyPoint = Point & { id: number; name: string; scope: number }

interface WithPoint {
  point?: PointRecord | []
}

/** The post itself, also one without a place on the map. Servers send an empty list for none. */
export const postOf = ({ point }: WithPoint) => (point && !Array.isArray(point) && isThere(point) ? point : undefined)

/** Where the post is on the map. Its numbers may come as text. */
export function pointOf(task: WithPoint): DutyPoint | undefined {
  const point = postOf(task)
  const [latitude, longitude] = [Number(point?.lat), Number(point?.lng)]
  if (!point || !latitude || !longitude) return undefined
  return { latitude, longitude, id: point.id, name: point.name, scope: Number(point.scope) || 0 }
}

export interface DutyDesk extends Desk {
  match: string
  task?: DutyTask
}

/** One task, in the race that the address names. */
export const useTaskDesk = () => useDesk<DutyDesk>({ match: String(usePage().query.match_id ?? '') })

/** The endpoints want to know of referees, who see a case with other eyes. */
export const isReferee = (per_type?: string | number) => (Number(per_type) === 2 ? 1 : 0)
