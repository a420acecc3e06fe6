import { formatDate } from '@/core/values/dates'
import type { FilterChoices, FilterMenu } from '@/ui/lists/FilterBar.vue'

export interface Category {
  id: number
  title: string
}

const YEAR_FIELD = 'custom[year]'
const MONTH_FIELD = 'custom[month]'

type Option = NonNullable<FilterMenu['groups']>[number]['options'][number]
const all: Option = { text: '全部', value: '' }
const named = (text: string): Option => ({ text, value: text })

/** The filter menus. The `name` of a group is the field in which its choice is sent. */
export const menusOf = (categories: Category[], cities: string[], years: number[]): FilterMenu[] => [
  {
    title: '状态',
    groups: [
      {
        name: 'custom[signup_status]',
        title: '赛事状态',
        options: [all, ...['未开始', '报名中', '已结束'].map(named)],
      },
    ],
  },
  {
    title: '类型',
    groups: [
      {
        name: 'custom[category_id]',
        title: '赛事类型',
        options: [all, ...categories.map(({ id, title }) => ({ text: title, value: id }))],
      },
    ],
  },
  { title: '地点', groups: [{ name: 'custom[city]', title: '城市', options: [all, ...cities.map(named)] }] },
  {
    title: '时间',
    groups: [
      { name: YEAR_FIELD, title: '选择年份', options: years.map(year => ({ text: String(year), value: year })) },
      {
        name: MONTH_FIELD,
        title: '选择月份',
        options: [all, ...Array.from({ length: 12 }, (_, at) => ({ text: `${at + 1}月`, value: at + 1 }))],
      },
    ],
  },
]

export const firstChoices = (): FilterChoices => ({
  'custom[signup_status]': '',
  'custom[category_id]': '',
  'custom[city]': '',
  [YEAR_FIELD]: '',
  [MONTH_FIELD]: '',
})

const yearOf = (seconds: number) => Number(formatDate(seconds * 1000, 'yyyy'))

/** The current year and all years with matches, the latest first. */
export const yearsOf = (matches: { game_start_time: number }[]) =>
  [...new Set([Date.now() / 1000, ...matches.map(match => Number(match.game_start_time))].map(yearOf))]
    .filter(Boolean)
    .sort((one, other) => other - one)

/**
 * Returns the condition by which matches are filtered once a filter menu is confirmed. Undefined if it is the menu for
 * the date and no year is chosen.
 */
export function conditionOf({ groups = [] }: FilterMenu, chosen: FilterChoices) {
  const [{ name }] = groups
  if (name !== YEAR_FIELD) return { [name]: chosen[name] || undefined }
  const { [YEAR_FIELD]: year, [MONTH_FIELD]: month } = chosen
  if (!year) return undefined
  return month ? { [MONTH_FIELD]: `${year}-${month}` } : { [YEAR_FIELD]: year }
}
