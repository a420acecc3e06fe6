import { v1 } from '@/core/api/v1'
import { oss } from '@/core/images'
import { orBlank, takeList } from '@/core/records'
import { usePage } from '@/platform/pages'
import { useContent } from '@/ui/page/content'
import { previewPictures } from '@/ui/pictures/viewer'

export interface Point {
  id: number
  title: string
  remark: string
  /** 1 once somebody has reached it. */
  state: number | string
  position_style: string
  bg_cover: string
}
export const isOpen = ({ state }: Point) => Number(state) === 1

const FIGURES = { steps: 0, total_steps: 0, surpluscount: 0, unlocks: 0, jump_grid: 0, open_ranking: 0, open_rule: 0 }
export type Figures = typeof FIGURES

/** The points of a map, and how far today's kilocalories lead. */
export function useStepMap(id: string) {
  const { isOnTop } = usePage()
  const points = useContent(async () => takeList(await v1.getMarathonDetails<Point[]>({ id })))
  const figures = useContent(() => orBlank(v1.marathoUserSportData({ id }), FIGURES))
  const moveTo = async (pid: number) => {
    try {
      await v1.marathoUserUnlock({ omid: id, pid })
    } finally {
      await Promise.all([points.load(), figures.load()])
    }
  }
  /** The picture behind a point, for who has not gone on meanwhile. */
  async function showCard(path: string | null) {
    if (!path || !isOnTop()) return
    await previewPictures([oss(path)])
    await figures.load()
  }
  return { points, figures, moveTo, showCard }
}

const PLACE = /^(left|right|top|bottom|width|height)$/
const LENGTH = /^(-?\d+(?:\.\d+)?)(px|%|rpx|vw|vh)?$/

/** Of a style that a server sends, only where something lies and how large it is. */
export const placeOf = (style?: string | null) =>
  Object.fromEntries(
    String(style ?? '')
      .split(';')
      .flatMap(declaration => {
        const [name = '', value = ''] = declaration.split(':').map(part => part.trim())
        const [, number, unit = 'px'] = LENGTH.exec(value) ?? []
        if (!PLACE.test(name) || !number) return []
        return [[name, unit === 'rpx' ? `${Number(number) / 7.5}cqw` : number + unit]]
      }),
  )
