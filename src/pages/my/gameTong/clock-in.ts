/** A day in the calendar of health reports. */
export interface HealthDay {
  /** "12-24" */
  date: string
  full_date: string
  clock_status: number | string
  data: { temperature?: string; address?: string; abnormal_condition?: string } | null | []
}

/** Values of `clock_status`, the state of a day's health report. Any other counts as missed. */
export const DAY_STATE = { due: 0, well: 1, ill: 2, missed: 3, coming: 4 }

/** The health report of a day; empty if there is none. Servers send an empty list for that. */
export const clockInOf = ({ data }: Pick<HealthDay, 'data'>) => (Array.isArray(data) || !data ? {} : data)

export const SYMPTOMS = [
  '感冒样症状：乏力、咳嗽、发烧、肌肉痛、头痛',
  '喘憋、呼吸急促',
  '恶心呕吐、腹泻',
  '心慌、胸闷',
  '结膜炎(红眼病样表现：眼睛涩、红、分泌物)',
  '其他症状',
]
/** Index of the symptom that users put in their own words. */
export const OTHER_SYMPTOM = 5

export interface Symptom {
  id: number
  value: string
}

/** The marked symptoms, always in the order of `SYMPTOMS`. */
export const symptomsOf = (marked: readonly number[], other: string): Symptom[] =>
  SYMPTOMS.flatMap((text, id) => (marked.includes(id) ? [{ id, value: (id === OTHER_SYMPTOM && other) || text }] : []))

export const isFever = (temperature: string) => Number(temperature) > 37.3
export const isOutOfRange = (temperature: string) => isFever(temperature) || Number(temperature) <= 36
