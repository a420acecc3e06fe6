import { v1 } from '@/core/api/v1'
import { inBackground } from '@/core/failures'
import { isRecord } from '@/core/records'
import { KILOCALORIES_A_KILOMETRE, KILOMETRES_A_STEP } from '@/core/steps'
import { readStorage, writeStorage } from '@/platform/storage'
import { shallowReactive } from 'vue'

const USUAL = { jl_modulus: KILOMETRES_A_STEP, kll_modulus: KILOCALORIES_A_KILOMETRE }

/** Kilometres a step and energy a kilometre, as the servers reckon; the home tab asks anew whenever it opens. */
export function useCoefficients() {
  const coefficients = shallowReactive({ ...USUAL })
  const take = (option: unknown) => {
    if (!isRecord(option) || !isRecord(option.run_modulus)) return
    for (const name of ['jl_modulus', 'kll_modulus'] as const)
      coefficients[name] = Number(option.run_modulus[name]) || USUAL[name]
  }
  const known = readStorage('sportCoefficient')
  take(known)
  if (!known)
    void inBackground(async () => {
      const option = await v1.getSystemOption()
      writeStorage('sportCoefficient', option)
      take(option)
    })
  return coefficients
}
