import { v1 } from '@/core/api/v1'
import { listOrEmpty } from '@/core/api/records'

/** A school with its grades, a grade with its classes, or a class. */
export interface SchoolNode {
  id: number | string
  name: string
  /** Rank among the schools, grades or classes of the same level. */
  num: number | string
  score: number | string
  children?: SchoolNode[] | null
}

export const fetchSchools = async (act_id = '') => await listOrEmpty(v1.schoolList<SchoolNode[]>({ act_id }))
