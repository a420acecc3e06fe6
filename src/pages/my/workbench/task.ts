import { isThere } from '@/core/api/records'
import { usePage } from '@/platform/pages'
import type { Point } from '@/ui/maps/geometry'
import { usePanelState, type PanelState } from './panel-state'

/** The post of a staff member, as the servers send it. */
export interface PointRecord {
  id: number
  name: string
  /** Numbers may come as text. */
  lat: number | string
  lng: number | string
  /** Within this distance (m), staff count as being at the post. */
  scope: number | string
}

/** Default values of a duty task. The servers decide its state, and which single action it offers. */
export const blankTask = {
  id: 0,
  status: 0,
  status_text: '',
  buttonStatus: 0,
  /** 1 if the user is late for the task. */
  whether: 0,
  start_time_text: '',
  end_time_text: '',
  content: '',
  /** The post. Some servers send an empty list if there is none. */
  point: undefined as PointRecord | [] | undefined,
}
export type DutyTask = typeof blankTask

export type Signal = 'red' | 'orange' | 'blue' | 'grey'

/** Colours like those of road signs, with dark text on them. */
export const signals: Record<Signal, { color: string; marker: string }> = {
  orange: { color: '#F99138', marker: '/static/workbench/marker1.png' },
  blue: { color: '#467EFF', marker: '/static/workbench/marker2.png' },
  red: { color: '#F14646', marker: '/static/workbench/marker3.png' },
  grey: { color: '#CCCBCE', marker: '/static/workbench/marker2.png' },
}

export const GO_TO_POST = 1
export const CHECK_IN = 2
export const COMPLETE_TASK = 3
export const ASK_FOR_LEAVE = 4
export const REDO_TASK = 5

/**
 * Label and colour of a task's button, by `buttonStatus`. With any other value, there is no button, and the map keeps
 * its colour.
 */
const buttons: Partial<Record<number, { label: string; signal: Signal }>> = {
  [GO_TO_POST]: { label: '路线导航', signal: 'orange' },
  [CHECK_IN]: { label: '任务签到', signal: 'blue' },
  [COMPLETE_TASK]: { label: '任务完成', signal: 'blue' },
  [ASK_FOR_LEAVE]: { label: '离岗申请', signal: 'red' },
  [REDO_TASK]: { label: '重新执行', signal: 'orange' },
}

export function buttonOf({ buttonStatus, whether }: DutyTask) {
  const button = buttons[Number(buttonStatus)]
  return button && { ...button, signal: Number(whether) === 1 ? ('red' as const) : button.signal }
}

const stamps: Partial<Record<number, string>> = { 1: 'noStart', 3: 'pause', 4: 'starting' }
export const stampPictureOf = (status: number | string) => `/static/my/workbench/${stamps[Number(status)] ?? 'end'}.png`

export type DutyPoint = Point & { id: number; name: string; scope: number }

interface WithPoint {
  point?: PointRecord | []
}

/**
 * The post of a task, even without a position on the map. Undefined if there is none; servers send an empty list for
 * that.
 */
export const postOf = ({ point }: WithPoint) => (point && !Array.isArray(point) && isThere(point) ? point : undefined)

/** The post of a task as a point on the map; undefined if it has no position. */
export function pointOf(task: WithPoint): DutyPoint | undefined {
  const point = postOf(task)
  const [latitude, longitude] = [Number(point?.lat), Number(point?.lng)]
  if (!point || !latitude || !longitude) return undefined
  return { latitude, longitude, id: point.id, name: point.name, scope: Number(point.scope) || 0 }
}

export interface TaskPanelState extends PanelState {
  match: string
  task?: DutyTask
}

/** The state that a task's page shares with its panel. The address of the page names the race. */
export const useTaskPanel = () => usePanelState<TaskPanelState>({ match: String(usePage().query.match_id ?? '') })

/** Value of the endpoints' field `whetheris`: 1 if the user is a referee. */
export const isReferee = (per_type?: string | number) => (Number(per_type) === 2 ? 1 : 0)
