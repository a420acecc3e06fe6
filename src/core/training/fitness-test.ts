import { writeStorage } from '@/platform/storage'
import { readStorageAs } from '../api/records'
import { FITNESS_TEST_KEY } from '../storage-keys'

/** The result of one exercise in the fitness test. */
export interface TestResult {
  project_id?: string
  number: number
  title: string
}

/** Results so far of the fitness test under way. */
export const readTestResults = () => readStorageAs<TestResult[]>(FITNESS_TEST_KEY, [{ number: 0, title: '' }])
export const storeTestResults = (done: TestResult[]) => writeStorage(FITNESS_TEST_KEY, done)

/** By the servers' number for a sex: its name. Users who haven't stated their sex have no entry here. */
export const SEX_NAMES: Partial<Record<string, string>> = { 1: '男', 0: '女' }
