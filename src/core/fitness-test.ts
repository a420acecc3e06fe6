import { writeStorage } from '@/platform/storage'
import { readKept } from './records'

/** What came of one exercise of the fitness test. */
export interface TestItem {
  project_id?: string
  number: number
  title: string
}

/** What the running test has brought so far. */
export const readTest = () => readKept<TestItem[]>('testList', [{ number: 0, title: '' }])
export const writeTest = (done: TestItem[]) => writeStorage('testList', done)

/** As the test's pages call them. Whoever hasn't told yet is neither. */
export const SEXES: Partial<Record<string, string>> = { 1: '男', 0: '女' }
