/** The kinds of sport that sums are kept for, in the order in which people see them. */
export const PLATES = [
  { name: 'ai', title: 'AI运动', icon: '/static/my/aiSport.png' },
  { name: 'run', title: '跑步', icon: '/static/my/run.png' },
  { name: 'onfoot', title: '徒步', icon: '/static/my/onFoot.png' },
  { name: 'cycling', title: '骑行', icon: '/static/my/ride.png' },
] as const
export type PlateName = (typeof PLATES)[number]['name']

/** Minutes and kilocalories of each. */
export type Plates = Record<PlateName, { time: number; calories: number }>
