import { hasMockServer, simulatePhone } from './mock-phone'

/** A value of the phone's health data, and when it was measured (ms). Empty if there is none. */
export interface HealthReading {
  quantity?: number
  date?: number
}
export interface HeartReading {
  /** Beats a minute; -1 for none. */
  heart: number
  date?: number
}

/** No browser can read health data: there are only samples, with the mock server. */
export const hasHealthData = hasMockServer

/** Sample values: a healthy person at rest. */
const SAMPLE_VALUES = {
  heart: 72,
  resting: 58,
  vo2Max: 46.5,
  breaths: 16,
  temperature: 36.6,
  oxygen: 0.97,
  steps: 6842,
}

let isAllowed = false
let question: Promise<boolean> | undefined

/**
 * Asks the user whether the app may read health data, unless they have already agreed. Calls during the question share
 * its answer.
 */
async function authorise() {
  if (isAllowed) return true
  question ??= simulatePhone('健康数据', ['允许读取（示例数据）', '不允许'])
    .then(answer => (isAllowed = answer === 0))
    .finally(() => (question = undefined))
  return question
}
const authSdk = async () => ({ code: (await authorise()) ? 1 : 0 })

const read = async (name: keyof typeof SAMPLE_VALUES): Promise<HealthReading> =>
  isAllowed ? { quantity: SAMPLE_VALUES[name], date: Date.now() } : {}
const readHeart = async (name: 'heart' | 'resting'): Promise<HeartReading> =>
  isAllowed ? { heart: SAMPLE_VALUES[name], date: Date.now() } : { heart: -1 }

/** Reads the health data of an iPhone. */
export const healthKit = {
  authSdk,
  /**
   * Asks for permission to read all values below. Callers that only read steps or heart rate use `authSdk`: in a
   * browser, it asks the same question.
   */
  authMoreSdk: authSdk,
  getStepData: () => read('steps'),
  getHeartData: () => readHeart('heart'),
  getRestingHeartRateData: () => readHeart('resting'),
  getVO2MaxData: () => read('vo2Max'),
  getRespiratoryRateData: () => read('breaths'),
  getBodyTemperatureData: () => read('temperature'),
  /** From 0 to 1. */
  getOxyenSaturationData: () => read('oxygen'),
}

/** Reads the health data of a Huawei phone. They come as text with the latest sample: its start, end and value. */
const huaweiHealth = {
  authSdk,
  async getHeartData() {
    const now = Date.now()
    return {
      data: isAllowed ? `SampleSet{SamplePoint{heart_rate [${now - 5000}, ${now}, ${SAMPLE_VALUES.heart}.0]}}` : '',
    }
  },
}

/** Reads the heart rate from the text of a Huawei phone. Returns undefined if there is none. */
export function heartRateIn(text: string) {
  const [, list] = /SamplePoint[^[]*\[([^\]]*)\]/s.exec(text) ?? []
  const heart = Math.round(Number(list?.split(',').slice(2).join()))
  return list && Number.isFinite(heart) ? heart : undefined
}

interface HeartMeter {
  authSdk: typeof authSdk
  /** The heart rate; undefined if there is no new value, or the user hasn't allowed reading it. */
  heart(): Promise<number | undefined>
  /** Tells the user what to do if the app may not read the heart rate. */
  hint: string
}

/** By brand: how to read the heart rate during a run. Other phones don't offer it. */
export const heartMeters: Partial<Record<string, HeartMeter>> = hasHealthData
  ? {
      HUAWEI: {
        authSdk,
        heart: async () => heartRateIn((await huaweiHealth.getHeartData()).data),
        hint: '请确认是否下载华为运动并登录华为账号',
      },
      Apple: {
        authSdk,
        heart: async () => (isAllowed ? (await healthKit.getHeartData()).heart : undefined),
        hint: '请在系统设置里允许读取健康数据',
      },
    }
  : {}
