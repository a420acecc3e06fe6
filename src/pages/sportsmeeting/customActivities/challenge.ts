import { v1 } from '@/core/api/v1'
import { parseList, parseRecord } from '@/core/api/records'

/** An exercise of a clock-in challenge. The one called 全部 stands for all of them together. */
export interface ChallengeProject {
  id: number
  title: string
  activity_icon: string
  /** Name of the exercise's page. */
  jump: string
  /** One of `KINDS`. */
  type: number | string
  value: number | string
}

interface Kind {
  label: string
  /** The units of the goal (`goal`) and of the results (`unit`). */
  goal: '分钟' | '个'
  unit: '秒' | '个'
  /** The unit of the results as the servers name it. */
  saved: '分钟' | '个'
}

const KINDS: Record<string, Kind | undefined> = {
  1: { label: '定时比量', goal: '分钟', unit: '个', saved: '个' },
  2: { label: '定量比时', goal: '个', unit: '秒', saved: '分钟' },
  3: { label: '总量', goal: '个', unit: '个', saved: '个' },
}
const UNKNOWN_KIND: Kind = { label: '', goal: '个', unit: '个', saved: '个' }
export const kindOf = (type?: number | string) => KINDS[type ?? ''] ?? UNKNOWN_KIND

const BLANK = {
  title: '',
  images: '',
  start_time: 0,
  end_time: 0,
  status: '',
  /** The rules as markup. */
  remark: '',
  AiProject: [] as ChallengeProject[],
  userClockIn: {} as { clock_in_num?: number; user?: { nickname: string } | null },
}
export type ClockInChallenge = typeof BLANK

export async function fetchClockInChallenge(act_id = ''): Promise<ClockInChallenge> {
  const challenge = parseRecord(await v1.aiSportIndex({ act_id }), BLANK)
  return { ...challenge, AiProject: parseList(challenge.AiProject) }
}
