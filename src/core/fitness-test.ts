import { writeStorage } from '@/platform/storage'
import { readKept } from './records'

/** The result of one exercise in the fitness test. */
export interface TestItem {
  project_id?: string
  number: number
  title: string
}

/** Results so far of the fitness test under way. */
export const readTest = () => readKept<TestItem[]>('testList', [{ number: 0, title: '' }])
export const writeTest = (done: TestItem[]) => writeStorage('testList', done)

/** Texts for the test's pages, by the servers' number. Users who haven't said their sex have neither. */
export const SEXES: Partial<Record<string, string>> = { 1: '男', 0: '女' }
