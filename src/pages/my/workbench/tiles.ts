import type { Duty } from './workbench'

interface Tile {
  name: string
  icon: string
  url: string
  /** Only these duty classes see the tile. If this is missing, all see it except those in `not`. */
  only?: number[]
  not?: number[]
  query?: (duty: Partial<Duty>) => object
}

const tile = (name: string, icon: string, url: string, more: Partial<Tile> = {}): Tile => ({
  name,
  icon: `/static/workbench/${icon}.png`,
  url,
  ...more,
})

/** Duty classes: the jobs of staff at a race. */
const [MARSHAL, REFEREE, VOLUNTEER, GOODS] = [1, 2, 4, 5]
const forGoods = { only: [GOODS] }

/** The pages that the workbench leads to, besides the current task. */
const tiles = [
  tile('线上培训', 'training', './onlineTraining', { not: [VOLUNTEER] }),
  tile('线下培训', 'offlineTraining', '../volunteers/offlineTraining', { only: [MARSHAL], query: () => ({ type: 1 }) }),
  tile('在线考核', 'test', './onlineInspection', { not: [VOLUNTEER] }),
  tile('任务列表', 'task', './taskList'),
  tile('违规上报', 'violations', './reportViolations', {
    only: [MARSHAL, GOODS],
    query: duty => ({ class: duty.class, per_type: duty.per_type }),
  }),
  tile('违规上报记录', 'criminalRecord', './criminalList', { only: [MARSHAL, GOODS] }),
  tile('离岗申请', 'absences', './LeaveApplication'),
  tile('紧急上报', 'emergency', './EmergencyReport'),
  tile('仲裁申请', 'penalty', './penaltyList', { only: [REFEREE], query: ({ per_type }) => ({ per_type }) }),
  tile('问题反馈', 'problem', './problemOfFeedback'),
  tile('领物服务', 'leadThing', './leadThing', forGoods),
  tile('寄存服务', 'toLoad', './toLoad', forGoods),
  tile('完赛包领取', 'packageLead', './packageLead', forGoods),
  tile('物资管理', 'materialsMana', './materialsMana', forGoods),
  tile('补给站服务', 'depot', './depot', forGoods),
  tile('签到打卡', 'signin', './checkIn'),
  tile('道路管理', 'road', './roadMana', { only: [MARSHAL] }),
]

export const tilesFor = (duty = 0) =>
  tiles.filter(({ only, not }) => (only ? only.includes(duty) : !not?.includes(duty)))
