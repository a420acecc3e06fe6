/** The kinds of sport that have totals of their own, in the order in which they are shown. */
export const PLATES = [
  { name: 'ai', title: 'AI运动', icon: '/static/my/aiSport.png' },
  { name: 'run', title: '跑步', icon: '/static/my/run.png' },
  { name: 'onfoot', title: '徒步', icon: '/static/my/onFoot.png' },
  { name: 'cycling', title: '骑行', icon: '/static/my/ride.png' },
] as const
export type PlateName = (typeof PLATES)[number]['name']

/** Total minutes and kilocalories of each kind of sport. */
export type Plates = Record<PlateName, { time: number; calories: number }>
