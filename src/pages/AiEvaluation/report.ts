export interface Ability {
  title: string
  copywriting: string
  /** The grade of this ability, from 1 to 5. */
  fraction: number | string
}

/** Labels of the radar chart's corners, clockwise from the top. */
export const CATEGORIES = ['身体机能', '上肢肌力', '平衡力', '核心耐力', '下肢肌力', '柔韧性']

/** The user's grades in the order of `CATEGORIES`: the servers list the abilities in another order. */
export const chartValues = (abilities: readonly Ability[]) =>
  CATEGORIES.map(title => Number(abilities.find(ability => ability.title === title)?.fraction ?? 0))

const GRADES = ['待加强', '还不错', '好', '很好', '真棒']
/** Names of the grades of the first ability in a report. Its lowest grade is 2, while that of all others is 1. */
const BODY_GRADES = ['偏低', '标准', '偏高', '高']

/** An ability's scale: the names of its grades and the marker of the user's grade, with their places in percent. */
export const scaleOf = ({ fraction }: Ability, at: number) => ({
  grades: (at ? GRADES : BODY_GRADES).map((name, step) => ({ name, place: 17 + 20 * step })),
  marker: 20 * (Number(fraction) - (at ? 1 : 2)) + 17,
})
