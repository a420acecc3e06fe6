/** The kinds of sport that have totals of their own, in the order in which they are shown. */
export const SPORT_KINDS = [
  { name: 'ai', title: 'AI运动', icon: '/static/my/aiSport.png' },
  { name: 'run', title: '跑步', icon: '/static/my/run.png' },
  { name: 'onfoot', title: '徒步', icon: '/static/my/onFoot.png' },
  { name: 'cycling', title: '骑行', icon: '/static/my/ride.png' },
] as const
export type SportKindName = (typeof SPORT_KINDS)[number]['name']

/** Total minutes and kilocalories of each kind of sport. */
export type TotalsBySport = Record<SportKindName, { time: number; calories: number }>
