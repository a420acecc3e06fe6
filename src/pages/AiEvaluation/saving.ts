import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { SEX_NAMES, storeTestResults, type TestResult } from '@/core/training/fitness-test'
import { parseRecord } from '@/core/api/records'
import { FITNESS_BODY_KEY } from '@/core/storage-keys'
import { readStorage, writeStorage } from '@/platform/storage'
import { useCreation } from '@/ui/actions/creation'

export function clearFitnessTest() {
  storeTestResults([])
  writeStorage(FITNESS_BODY_KEY, {})
}

/** Saves a finished fitness test and returns its id. */
export function useTestSaving() {
  const latest = async () => {
    const { data } = parseRecord(await v1.getHistoryList<Paged<{ id: number }>>({ page: 1, limit: 1 }), {
      data: [] as { id: number }[],
    })
    return data[0]?.id ?? 0
  }
  return useCreation((data: TestResult[]) => ({
    where: '测试结果',
    many: true,
    unique: true,
    async create() {
      const { height, weight, sex = '' } = readStorage<Record<string, string>>(FITNESS_BODY_KEY) ?? {}
      const sent = { sex: SEX_NAMES[sex], height, weight, data }
      return (await v1.saveData<{ id?: number } | null>(sent))?.id
    },
    find: latest,
  }))
}
