import type { Duty } from './workbench'

interface Way {
  name: string
  icon: string
  url: string
  /** Duty classes that have it; else all but these. */
  only?: number[]
  not?: number[]
  query?: (duty: Partial<Duty>) => object
}

const way = (name: string, icon: string, url: string, more: Partial<Way> = {}): Way => ({
  name,
  icon: `/static/workbench/${icon}.png`,
  url,
  ...more,
})

const GOODS = { only: [5] }

/** What the workbench leads to, besides the task in hand. */
const ways = [
  way('线上培训', 'training', './onlineTraining', { not: [4] }),
  way('线下培训', 'offlineTraining', '../volunteers/offlineTraining', { only: [1], query: () => ({ type: 1 }) }),
  way('在线考核', 'test', './onlineInspection', { not: [4] }),
  way('任务列表', 'task', './taskList'),
  way('违规上报', 'violations', './reportViolations', {
    only: [1, 5],
    query: duty => ({ class: duty.class, per_type: duty.per_type }),
  }),
  way('违规上报记录', 'criminalRecord', './criminalList', { only: [1, 5] }),
  way('离岗申请', 'absences', './LeaveApplication'),
  way('紧急上报', 'emergency', './EmergencyReport'),
  way('仲裁申请', 'penalty', './penaltyList', { only: [2], query: ({ per_type }) => ({ per_type }) }),
  way('问题反馈', 'problem', './problemOfFeedback'),
  way('领物服务', 'leadThing', './leadThing', GOODS),
  way('寄存服务', 'toLoad', './toLoad', GOODS),
  way('完赛包领取', 'packageLead', './packageLead', GOODS),
  way('物资管理', 'materialsMana', './materialsMana', GOODS),
  way('补给站服务', 'depot', './depot', GOODS),
  way('签到打卡', 'signin', './checkIn'),
  way('道路管理', 'road', './roadMana', { only: [1] }),
]

export const waysFor = (duty = 0) => ways.filter(({ only, not }) => (only ? only.includes(duty) : !not?.includes(duty)))
