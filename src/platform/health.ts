import { askPhone, hasLocalServers } from './stand-in'

/** A figure of the phone's health store, with when it was measured (ms). Without one there is no figure. */
export interface Reading {
  quantity?: number
  date?: number
}
export interface HeartReading {
  /** Beats a minute; -1 for none. */
  heart: number
  date?: number
}

/** No browser knows any of it. */
export const hasHealthData = hasLocalServers

/** Somebody who is well, at rest. */
const SAMPLE = { heart: 72, resting: 58, vo2Max: 46.5, breaths: 16, temperature: 36.6, oxygen: 0.97, steps: 6842 }

let isAllowed = false
let question: Promise<boolean> | undefined

/** Asked once for all that reads there, however many pages ask; after a "no", whoever asks again is asked again. */
async function authorise() {
  if (isAllowed) return true
  question ??= askPhone('健康数据', ['允许读取（示例数据）', '不允许'])
    .then(answer => (isAllowed = answer === 0))
    .finally(() => (question = undefined))
  return question
}
const authSdk = async () => ({ code: (await authorise()) ? 1 : 0 })

const read = async (name: keyof typeof SAMPLE): Promise<Reading> =>
  isAllowed ? { quantity: SAMPLE[name], date: Date.now() } : {}
const readHeart = async (name: 'heart' | 'resting'): Promise<HeartReading> =>
  isAllowed ? { heart: SAMPLE[name], date: Date.now() } : { heart: -1 }

/** What an iPhone knows of its owner's health. */
export const healthKit = {
  authSdk,
  /** Asks for the readings that stand below the heart rate here, too. */
  authMoreSdk: authSdk,
  getStepData: () => read('steps'),
  getHeartData: () => readHeart('heart'),
  getRestingHeartRateData: () => readHeart('resting'),
  getVO2MaxData: () => read('vo2Max'),
  getRespiratoryRateData: () => read('breaths'),
  getBodyTemperatureData: () => read('temperature'),
  /** A part of 1. */
  getOxyenSaturationData: () => read('oxygen'),
}

/** What a Huawei phone answers is a text with the latest sample in it: from, to, value. */
const huaweiHealth = {
  authSdk,
  async getHeartData() {
    const now = Date.now()
    return { data: isAllowed ? `SampleSet{SamplePoint{heart_rate [${now - 5000}, ${now}, ${SAMPLE.heart}.0]}}` : '' }
  },
}

/** The beats a minute that such a text tells, or nothing. */
export function heartIn(text: string) {
  const [, list] = /SamplePoint[^[]*\[([^\]]*)\]/s.exec(text) ?? []
  const heart = Math.round(Number(list?.split(',').slice(2).join()))
  return list && Number.isFinite(heart) ? heart : undefined
}

interface HeartMeter {
  authSdk: typeof authSdk
  /** `undefined`: nothing new, or nobody has allowed it. */
  heart(): Promise<number | undefined>
  /** What helps where it isn't allowed. */
  hint: string
}

/** How phones of a make tell the heart rate on the way; the others don't. */
export const heartMeters: Partial<Record<string, HeartMeter>> = hasHealthData
  ? {
      HUAWEI: {
        authSdk,
        heart: async () => heartIn((await huaweiHealth.getHeartData()).data),
        hint: '请确认是否下载华为运动并登录华为账号',
      },
      Apple: {
        authSdk,
        heart: async () => (isAllowed ? (await healthKit.getHeartData()).heart : undefined),
        hint: '请在系统设置里允许读取健康数据',
      },
    }
  : {}
