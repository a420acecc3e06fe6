export interface Ability {
  title: string
  copywriting: string
  /** From 1 to 5. */
  fraction: number | string
}

/** The corners of the chart, from the top. */
export const CATEGORIES = ['身体机能', '上肢肌力', '平衡力', '核心耐力', '下肢肌力', '柔韧性']

/** Servers list the abilities in an order of their own. */
export const chartValues = (abilities: readonly Ability[]) =>
  CATEGORIES.map(title => Number(abilities.find(ability => ability.title === title)?.fraction ?? 0))

const GRADES = ['待加强', '还不错', '好', '很好', '真棒']
/** The first ability tells of the body, whose grades begin at 2. */
const BODY_GRADES = ['偏低', '标准', '偏高', '高']

/** The grades of an ability and the place of its own, in percent of the scale. */
export const scaleOf = ({ fraction }: Ability, at: number) => ({
  grades: (at ? GRADES : BODY_GRADES).map((name, step) => ({ name, place: 17 + 20 * step })),
  marker: 20 * (Number(fraction) - (at ? 1 : 2)) + 17,
})
