import { v1 } from '@/core/api/v1'
import { takeList } from '@/core/records'

/** A school with its grades, a grade with its classes, a class. */
export interface SchoolNode {
  id: number | string
  name: string
  /** Its place among those beside it. */
  num: number | string
  score: number | string
  children?: SchoolNode[] | null
}

export const fetchSchools = async (act_id = '') => takeList(await v1.schoolList<SchoolNode[]>({ act_id }))
