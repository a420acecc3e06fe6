export interface FilterOption {
  id?: number
  name: string
  choice: boolean
}

/** The filters for goods, with what the user has chosen. */
export interface Filters {
  /** A number, or "" if the field is empty. */
  price: { low: string | number; high: string | number }
  brand: FilterOption[]
  attribute: { name: string; value: FilterOption[]; fold: boolean }[]
  /** The province where the phone is. Its name is empty until that is known. */
  sameCity: FilterOption
  city: FilterOption[]
}

const PROVINCES =
  '北京,天津,河北,山西,内蒙古,山东,江苏,上海,浙江,安徽,福建,江西,河南,湖南,湖北,广东,广西,海南,辽宁,吉林,黑龙江,四川,贵州,云南,重庆,宁夏,青海,陕西,甘肃,新疆,西藏,香港,澳门,台湾'

const unchosen = (name: string): FilterOption => ({ name, choice: false })

export const newFilters = (): Filters => ({
  price: { low: '', high: '' },
  brand: [],
  attribute: [],
  sameCity: unchosen(''),
  city: PROVINCES.split(',').map(unchosen),
})

/** Chooses an option and deselects all others. If it was chosen already, it is deselected, too. */
export function toggleChoice(options: FilterOption[], option: FilterOption) {
  for (const other of options) other.choice = other === option && !option.choice
}

interface Offer {
  brand: Omit<FilterOption, 'choice'>[]
  attribute: { name: string; value: Omit<FilterOption, 'choice'>[] }[]
}

/** Fills in the options from the servers. Keeps what the user has chosen or opened in the meantime. */
export function fillInOptions(filters: Filters, { brand, attribute }: Offer) {
  const withChoice = (options: Omit<FilterOption, 'choice'>[], before: FilterOption[] = []) =>
    options.map(option => ({ ...option, choice: before.some(({ name, choice }) => choice && name === option.name) }))
  filters.brand = withChoice(brand, filters.brand)
  filters.attribute = attribute.map(({ name, value }) => {
    const before = filters.attribute.find(group => group.name === name)
    return { name, value: withChoice(value, before?.value), fold: !!before?.fold }
  })
}

const MAX_PRICE_YUAN = 99_999_999

/** The condition for the price. If the user has typed only one limit, the other one is open. */
function rangeOf({ low, high }: Filters['price']): [string, string] | undefined {
  return low === '' && high === ''
    ? undefined
    : [`${low === '' ? 0 : low},${high === '' ? MAX_PRICE_YUAN : high}`, 'BETWEEN']
}

const chosen = (options: FilterOption[]) => options.find(({ choice }) => choice)
const like = (words: string) => `%${words}%`

/** The filters as the servers expect them: fields with a value and an operator. */
export function conditionsOf({ price, brand, attribute, sameCity, city }: Filters) {
  const values = attribute.flatMap(({ value }) => chosen(value)?.name ?? [])
  const place = chosen(city)
  const own = sameCity.choice && sameCity.name
  const conditions: Partial<Record<string, [value: string | number, op: string]>> = {
    price: rangeOf(price),
    'shop.city': place ? [like(place.name), 'LIKE'] : own ? [own, 'LIKE'] : undefined,
    brand_id: chosen(brand) && [chosen(brand)!.id ?? 0, '='],
    category_attribute: values.length ? [values.map(like).join(','), 'LIKE'] : undefined,
  }
  return Object.entries(conditions).flatMap(([name, given]) => (given ? [{ name, value: given[0], op: given[1] }] : []))
}
