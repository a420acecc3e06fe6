import { reactive } from 'vue'
import { formatDate } from '@/core/values/dates'
import { bcmul } from '@/core/values/decimal'
import { hasHealthData, healthKit, type HeartReading, type HealthReading } from '@/platform/health'
import { onLoad } from '@/platform/pages'
import { os } from '@/platform/system'

interface Measure {
  title: string
  icon: string
  unit: string
  read(): Promise<HealthReading>
  /** The last measured value. Undefined if there is none, as a temperature of 0 would be wrong. */
  value?: number
  /** When the value was measured; empty if there is none. */
  time: string
}
const measure = (title: string, icon: string, unit: string, read: Measure['read']): Measure => ({
  ...{ title, icon, unit, read },
  time: '',
})
/** Reads a heart rate. 0 or less means that there is no reading. */
const beats = (read: () => Promise<HeartReading>) => async () => {
  const { heart, date } = await read()
  return { quantity: heart > 0 ? heart : undefined, date }
}
const percent = async () => {
  const { quantity, date } = await healthKit.getOxyenSaturationData()
  return { quantity: quantity && bcmul(quantity, 100), date }
}

/** Health data from the user's iPhone; other phones provide none. It is never sent to the servers. */
export function useHealthData() {
  if (!hasHealthData) return []
  const steps = measure('步数', 'buxing', '步', healthKit.getStepData)
  const measures = reactive([
    steps,
    measure('体温', 'wendu', '℃', healthKit.getBodyTemperatureData),
    measure('呼吸速率', 'shuju', '次/分钟', healthKit.getRespiratoryRateData),
    measure('血氧', 'fei', '%', percent),
    measure('静息心率', 'heartPulse', '次/分', beats(healthKit.getRestingHeartRateData)),
    measure('有氧适能', 'aixin', '毫升/千克/分钟', healthKit.getVO2MaxData),
    measure('心率', 'heartPulse', '次/分', beats(healthKit.getHeartData)),
  ])
  onLoad(async () => {
    if (os() !== 'ios') return
    await healthKit.authMoreSdk()
    for (const measure of measures) void show(measure)
  })

  async function show(measure: Measure) {
    const { quantity, date = Date.now() } = await measure.read()
    // A value of 0 means that nothing was measured. Only the steps of today can really be 0.
    if (quantity || (quantity === 0 && measure.title === steps.title))
      Object.assign(measure, { value: quantity, time: formatDate(date, 'yyyy-MM-dd hh:mm') })
  }
  return measures
}
