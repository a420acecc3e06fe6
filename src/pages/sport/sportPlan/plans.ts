import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { useExerciseStart } from '@/core/training/exercise'
import { listOrEmpty, parseList, parseRecord } from '@/core/api/records'
import { toast } from '@/platform/dialogs'

/** A yes or no. Servers also send it as a number or as text. */
type Switch = boolean | number | string
export const isOn = (value?: Switch) => Number(value) === 1 || value === 'true'

export interface PlanRow {
  id: number
  title: string
  bg: string
  totaltime: number
  difficulty: number
  is_my_plan?: Switch
}

export interface PlanAction {
  id: number
  plan_id: number
  project_id: number
  title: string
  number: number
  /** 分 (minutes): `number` is in minutes. Otherwise it is a number of repetitions. */
  unit: string
  icon_url: string
  ai_url: string
  iscomplete?: Switch
}

export interface Plan extends PlanRow {
  number: number
  remark: string
  actions: PlanAction[]
  my_id?: number
  iscomplete?: Switch
}

export const fetchPlans = (page: number, limit: number, cid: number) =>
  v1.sportPlanList<Paged<PlanRow>>({ page, limit, cid })

export async function fetchPlan(id: number | string | undefined): Promise<Plan> {
  const blank = { id: 0, title: '', bg: '', totaltime: 0, difficulty: 0, number: 0, remark: '', ai: {} }
  const { ai, ...plan } = parseRecord(
    await v1.sportPlanDetail<typeof blank & { ai: { data?: PlanAction[] } }>({ id }),
    blank,
  )
  return { ...plan, actions: parseList((ai as { data?: PlanAction[] }).data ?? []) }
}

/**
 * Ids of the user's plans; undefined if the user has never had one, as servers then send an empty list or refuse the
 * request. Other failures, such as a lost network, are thrown.
 */
export async function fetchMyPlanIds() {
  const rows = await listOrEmpty(v1.myPlanMyList<{ pid: number | null }[]>())
  return rows.length ? rows.flatMap(({ pid }) => pid || []) : undefined
}

/** Adds or removes plans of the user. Sends all the user's plans, as the server replaces its list with them. */
export async function changeMyPlans(changes: Iterable<[id: number, taken: boolean]>) {
  const ids = new Set(await fetchMyPlanIds())
  for (const [id, taken] of changes) {
    if (taken) ids.add(id)
    else ids.delete(id)
  }
  await v1.sportPlanJoin({ plan_id: [...ids] })
  toast('今日计划已更新', { icon: 'success', duration: 1000 })
}

/**
 * Returns a function that starts an exercise before the camera. The exercise counts for the user's plan only if `my_id`
 * is given.
 */
export function useActionStart() {
  const start = useExerciseStart()
  return ({ id, plan_id, project_id, number, unit, ai_url }: PlanAction, my_id?: number) =>
    start(project_id, unit === '分' ? { seconds: number * 60 } : { count: number }, {
      path: ai_url,
      my_id: my_id ?? plan_id,
      ai_id: id,
      project_id,
      type: my_id === undefined ? '0' : '6',
    })
}
