import { addon } from '@/core/api/addon'
import { parseRecord } from '@/core/api/records'
import { paceText } from '@/core/runs/measuring'

interface Figure {
  name: string
  value: string | number
  unit?: string
}

/** The tabs of `sport.vue`, from left to right, with the user's totals in each sport. */
export const SPORTS: { name: string; picture: string; totals(): Promise<Figure[]> }[] = [
  {
    name: '徒步',
    picture: '/static/SportsRoute/walk.png',
    async totals() {
      const { distance, steps, weekSteps } = parseRecord(await addon.getWalkIndex(), {
        distance: '',
        steps: '',
        weekSteps: '',
      })
      return [
        { name: '徒步总里程：', value: distance, unit: '公里' },
        { name: '总步数：', value: steps },
        { name: '今日步数：', value: weekSteps },
      ]
    },
  },
  {
    name: '跑步',
    picture: '/static/SportsRoute/run.png',
    async totals() {
      const { distance, speed, weekDistance } = parseRecord(await addon.running(), {
        distance: '',
        speed: '',
        weekDistance: '',
      })
      return [
        { name: '跑步总里程：', value: distance, unit: '公里' },
        { name: '平均配速：', value: paceText(speed) },
        { name: '本周里程：', value: weekDistance, unit: '公里' },
      ]
    },
  },
  {
    name: '马拉松',
    picture: '/static/sport/race.png',
    async totals() {
      const finishes = { count: 0, result: '' }
      const { whole, half } = parseRecord(await addon.getMarathonIndex(), { whole: finishes, half: finishes })
      return [
        { name: '全马完赛次数：', value: whole.count, unit: '次' },
        { name: '历史最佳成绩：', value: whole.result },
        { name: '半马完赛次数：', value: half.count, unit: '次' },
        { name: '历史最佳成绩：', value: half.result },
      ]
    },
  },
]
export const [WALK, RUN, MARATHON] = SPORTS.keys()
