/** What staff have done for a runner on race day: 1 if it is done. */
export const BLANK_SERVICES = {
  material_receive_status: 0,
  personal_deposit_status: 0,
  record_status: 0,
  complete_material_receive_status: 0,
  personal_back_status: 0,
}
export type Services = typeof BLANK_SERVICES

/**
 * The tiles of a runner's services on race day, in their order. `step` names the field of `Services` that says whether
 * the service is done.
 */
export const TILES = [
  { name: '装备领取', icon: 'equipment', page: 'equipment', fields: ['player_id'], step: 'material_receive_status' },
  {
    name: '物品寄存',
    icon: 'register',
    page: 'consign',
    fields: ['match_id', 'batch_id', 'player_id'],
    step: 'personal_deposit_status',
  },
  { name: '检录服务', icon: 'roll', page: 'rollCall', fields: ['match_id', 'batch_id'], step: 'record_status' },
  { name: '赛中导航', icon: 'navigation', page: 'gameNav', fields: [] },
  {
    name: '完赛包领取',
    icon: 'package',
    page: 'finishPackage',
    fields: ['player_id'],
    step: 'complete_material_receive_status',
  },
  { name: '证书成绩', icon: 'contestantInfoDesk/certificate', page: 'certificate', fields: [] },
  { name: '违规举报', icon: 'report', page: 'report', fields: ['match_id'] },
  { name: '举报记录', icon: 'reportRecord', page: 'reportRecord', fields: ['match_id'] },
  { name: '赛后反馈', icon: 'feedback', page: 'feedback', fields: ['match_id', 'player_id'] },
  { name: '康复预约', icon: 'clock', page: 'rehabilitation', fields: ['match_id'] },
] as const
export type Tile = (typeof TILES)[number]

export const isDone = (tile: Tile, services: Services | undefined) =>
  'step' in tile && Number(services?.[tile.step]) === 1

/**
 * The tile that the runner needs next, if any. Earlier steps that were left out are no longer due: not everybody stores
 * a bag.
 */
export function dueTile(services: Services, state: 'ahead' | 'run' | 'left'): Tile['name'] | undefined {
  const [kit, bagIn, rollCall, finisher, bagOut] = Object.keys(BLANK_SERVICES).map(
    name => Number(services[name as keyof Services]) === 1,
  )
  const hasBag = bagIn && !bagOut
  if (state === 'left') return hasBag ? '物品寄存' : undefined
  const isBack = state === 'run' || finisher || bagOut
  const steps: [Tile['name'], isDone: boolean | undefined][] = [
    ['装备领取', kit || rollCall || isBack],
    ['物品寄存', bagIn || rollCall || isBack],
    ['检录服务', rollCall || isBack],
    ['赛中导航', isBack],
    ['完赛包领取', finisher],
    ['物品寄存', !hasBag],
  ]
  return steps.find(([, isDone]) => !isDone)?.[0] ?? '证书成绩'
}
