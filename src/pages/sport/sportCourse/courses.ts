import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'

export interface CourseRow {
  id: number
  title: string
  cover: string
  totaltime: number
  collections: number
}

/** Courses of a category: its place among the tabs, where 0 is all of them. */
export const coursePage = (page: number, limit: number, cid: number, ishot?: 0) =>
  v1.courseList<Paged<CourseRow>>({ page, limit, cid, ishot })
