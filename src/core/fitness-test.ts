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

/** By the servers' number for a sex: its name. Users who haven't stated their sex have no entry here. */
export const SEXES: Partial<Record<string, string>> = { 1: '男', 0: '女' }
