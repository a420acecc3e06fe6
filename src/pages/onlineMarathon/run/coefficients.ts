import { v1 } from '@/core/api/v1'
import { inBackground } from '@/core/api/failures'
import { isRecord } from '@/core/api/records'
import { KILOCALORIES_A_KILOMETRE, KILOMETRES_A_STEP } from '@/core/runs/steps'
import { STEP_COEFFICIENTS_KEY } from '@/core/storage-keys'
import { readStorage, writeStorage } from '@/platform/storage'
import { shallowReactive } from 'vue'

const DEFAULT_COEFFICIENTS = { jl_modulus: KILOMETRES_A_STEP, kll_modulus: KILOCALORIES_A_KILOMETRE }

/** The servers' kilometres per step and kilocalories per kilometre. The home tab loads them again when it opens. */
export function useCoefficients() {
  const coefficients = shallowReactive({ ...DEFAULT_COEFFICIENTS })
  const take = (option: unknown) => {
    if (!isRecord(option) || !isRecord(option.run_modulus)) return
    for (const name of ['jl_modulus', 'kll_modulus'] as const)
      coefficients[name] = Number(option.run_modulus[name]) || DEFAULT_COEFFICIENTS[name]
  }
  const known = readStorage(STEP_COEFFICIENTS_KEY)
  take(known)
  if (!known)
    void inBackground(async () => {
      const option = await v1.getSystemOption()
      writeStorage(STEP_COEFFICIENTS_KEY, option)
      take(option)
    })
  return coefficients
}
