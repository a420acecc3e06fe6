import type { Duty } from './workbench'

interface Way {
  name: string
  icon: string
  url: string
  /** Only these duty classes see the tile. If this is missing, all see it except those in `not`. */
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

/** Duty classes: the jobs of staff at a race. */
const [MARSHAL, REFEREE, VOLUNTEER, GOODS] = [1, 2, 4, 5]
const forGoods = { only: [GOODS] }

/** The pages that the workbench leads to, besides the current task. */
const ways = [
  way('线上培训', 'training', './onlineTraining', { not: [VOLUNTEER] }),
  way('线下培训', 'offlineTraining', '../volunteers/offlineTraining', { only: [MARSHAL], query: () => ({ type: 1 }) }),
  way('在线考核', 'test', './onlineInspection', { not: [VOLUNTEER] }),
  way('任务列表', 'task', './taskList'),
  way('违规上报', 'violations', './reportViolations', {
    only: [MARSHAL, GOODS],
    query: duty => ({ class: duty.class, per_type: duty.per_type }),
  }),
  way('违规上报记录', 'criminalRecord', './criminalList', { only: [MARSHAL, GOODS] }),
  way('离岗申请', 'absences', './LeaveApplication'),
  way('紧急上报', 'emergency', './EmergencyReport'),
  way('仲裁申请', 'penalty', './penaltyList', { only: [REFEREE], query: ({ per_type }) => ({ per_type }) }),
  way('问题反馈', 'problem', './problemOfFeedback'),
  way('领物服务', 'leadThing', './leadThing', forGoods),
  way('寄存服务', 'toLoad', './toLoad', forGoods),
  way('完赛包领取', 'packageLead', './packageLead', forGoods),
  way('物资管理', 'materialsMana', './materialsMana', forGoods),
  way('补给站服务', 'depot', './depot', forGoods),
  way('签到打卡', 'signin', './checkIn'),
  way('道路管理', 'road', './roadMana', { only: [MARSHAL] }),
]

export const waysFor = (duty = 0) => ways.filter(({ only, not }) => (only ? only.includes(duty) : !not?.includes(duty)))
