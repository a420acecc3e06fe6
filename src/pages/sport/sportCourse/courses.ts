import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'

export interface CourseRow {
  id: number
  title: string
  cover: string
  totaltime: number
  collections: number
}

/** The first courses of a category: its place among the tabs, where 0 is all of them. No more are ever asked for. */
export const firstCourses = async (limit: number, cid: number, ishot?: 0) => ({
  ...(await v1.courseList<Paged<CourseRow>>({ page: 1, limit, cid, ishot })),
  last_page: 1,
})
