import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'

export interface CourseRow {
  id: number
  title: string
  cover: string
  totaltime: number
  collections: number
}

/** Loads a page of courses. `cid` is the index of the category's tab; 0 stands for all courses. */
export const fetchCourses = (page: number, limit: number, cid: number, ishot?: 0) =>
  v1.courseList<Paged<CourseRow>>({ page, limit, cid, ishot })
