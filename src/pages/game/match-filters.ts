import { formatDate } from '@/core/dates'
import type { Choices, FilterMenu } from '@/ui/lists/FilterBar.vue'

export interface Category {
  id: number
  title: string
}

const YEAR = 'custom[year]'
const MONTH = 'custom[month]'
const YEARS = [2020, 2021, 2022]

type Option = NonNullable<FilterMenu['groups']>[number]['options'][number]
const all: Option = { text: '全部', value: '' }
const named = (text: string): Option => ({ text, value: text })

/** A group of options goes by the name under which its choice is sent. */
export const menusOf = (categories: Category[], cities: string[]): FilterMenu[] => [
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
    // A month alone narrows nothing down.
    counts: chosen => !!chosen[YEAR],
    groups: [
      { name: YEAR, title: '选择年份', options: YEARS.map(year => ({ text: String(year), value: year })) },
      {
        name: MONTH,
        title: '选择月份',
        options: [all, ...Array.from({ length: 12 }, (_, at) => ({ text: `${at + 1}月`, value: at + 1 }))],
      },
    ],
  },
]

export function firstChoices(year = Number(formatDate(Date.now(), 'yyyy'))): Choices {
  return {
    'custom[signup_status]': '',
    'custom[category_id]': '',
    'custom[city]': '',
    [YEAR]: YEARS.includes(year) ? year : '',
    [MONTH]: '',
  }
}

/** What the list is asked for once a menu is confirmed; nothing while a month has no year. */
export function conditionOf({ groups = [] }: FilterMenu, chosen: Choices) {
  const [{ name }] = groups
  if (name !== YEAR) return { [name]: chosen[name] || undefined }
  const { [YEAR]: year, [MONTH]: month } = chosen
  if (!year) return undefined
  return month ? { [MONTH]: `${year}-${month}` } : { [YEAR]: year }
}
