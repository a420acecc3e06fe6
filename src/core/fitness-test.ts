import { readStorage, writeStorage } from '@/platform/storage'

/** What came of one exercise of the fitness test. */
export interface TestItem {
  project_id?: string
  number: number
  title: string
}

/** What the running test has brought so far. */
export const readTest = () => readStorage<TestItem[]>('testList') ?? []
export const writeTest = (done: TestItem[]) => writeStorage('testList', done)
