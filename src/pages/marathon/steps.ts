import { v1 } from '@/core/api/v1'
import { oss } from '@/core/content/images'
import { blankIfRefused, parseList } from '@/core/api/records'
import { usePage } from '@/platform/pages'
import { useContent } from '@/ui/page/content'
import { previewPictures } from '@/ui/pictures/viewer'

export interface StepMapPoint {
  id: number
  title: string
  remark: string
  /** 1 once the user has reached the point. */
  state: number | string
  position_style: string
  bg_cover: string
}
export const isPointReached = ({ state }: StepMapPoint) => Number(state) === 1

const BLANK_FIGURES = {
  steps: 0,
  total_steps: 0,
  surpluscount: 0,
  unlocks: 0,
  jump_grid: 0,
  open_ranking: 0,
  open_rule: 0,
}
export type MoveFigures = typeof BLANK_FIGURES

/** The points of a map, and the moves that the user has earned with today's kilocalories. */
export function useStepMap(id: string) {
  const { isOnTop } = usePage()
  const points = useContent(async () => parseList(await v1.getMarathonDetails<StepMapPoint[]>({ id })))
  const figures = useContent(() => blankIfRefused(v1.marathoUserSportData({ id }), BLANK_FIGURES))
  const moveTo = async (pid: number) => {
    try {
      await v1.marathoUserUnlock({ omid: id, pid })
    } finally {
      await Promise.all([points.load(), figures.load()])
    }
  }
  /** Shows the picture of a point, unless the user has left the page meanwhile. */
  async function showCard(path: string | null) {
    if (!path || !isOnTop()) return
    await previewPictures([oss(path)])
    await figures.load()
  }
  return { points, figures, moveTo, showCard }
}

const PLACE_PROPERTY = /^(left|right|top|bottom|width|height)$/
const CSS_LENGTH = /^(-?\d+(?:\.\d+)?)(px|%|rpx|vw|vh)?$/

/** Reads only position and size from a style that a server sends. */
export const positionStyle = (style?: string | null) =>
  Object.fromEntries(
    String(style ?? '')
      .split(';')
      .flatMap(declaration => {
        const [name = '', value = ''] = declaration.split(':').map(part => part.trim())
        const [, number, unit = 'px'] = CSS_LENGTH.exec(value) ?? []
        if (!PLACE_PROPERTY.test(name) || !number) return []
        return [[name, unit === 'rpx' ? `calc(${number} * var(--rpx))` : number + unit]]
      }),
  )
