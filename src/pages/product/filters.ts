export interface Choice {
  id?: number
  name: string
  choice: boolean
}

/** What goods can be narrowed down by. */
export interface Filters {
  /** As the fields say it: a number, or an empty text. */
  price: { low: string | number; high: string | number }
  brand: Choice[]
  attribute: { name: string; value: Choice[]; fold: boolean }[]
  /** Where the phone is, once that is known. */
  sameCity: Choice
  city: Choice[]
}

const PROVINCES =
  '北京,天津,河北,山西,内蒙古,山东,江苏,上海,浙江,安徽,福建,江西,河南,湖南,湖北,广东,广西,海南,辽宁,吉林,黑龙江,四川,贵州,云南,重庆,宁夏,青海,陕西,甘肃,新疆,西藏,香港,澳门,台湾'

const free = (name: string): Choice => ({ name, choice: false })

export const newFilters = (): Filters => ({
  price: { low: '', high: '' },
  brand: [],
  attribute: [],
  sameCity: free(''),
  city: PROVINCES.split(',').map(free),
})

/** Chooses one of some, or gives it up again. */
export function pick(options: Choice[], option: Choice) {
  for (const other of options) other.choice = other === option && !option.choice
}

interface Offer {
  brand: Omit<Choice, 'choice'>[]
  attribute: { name: string; value: Omit<Choice, 'choice'>[] }[]
}

/** Takes in what there is to choose from. What was chosen or opened while that was on its way stays so. */
export function offer(filters: Filters, { brand, attribute }: Offer) {
  const withChoice = (options: Omit<Choice, 'choice'>[], before: Choice[] = []) =>
    options.map(option => ({ ...option, choice: before.some(({ name, choice }) => choice && name === option.name) }))
  filters.brand = withChoice(brand, filters.brand)
  filters.attribute = attribute.map(({ name, value }) => {
    const before = filters.attribute.find(group => group.name === name)
    return { name, value: withChoice(value, before?.value), fold: !!before?.fold }
  })
}

/** Nothing costs more. */
const MOST = 99_999_999

/** Whoever names one end alone leaves the other open. */
function rangeOf({ low, high }: Filters['price']): [string, string] | undefined {
  return low === '' && high === '' ? undefined : [`${low === '' ? 0 : low},${high === '' ? MOST : high}`, 'BETWEEN']
}

const chosen = (options: Choice[]) => options.find(({ choice }) => choice)
const like = (words: string) => `%${words}%`

/** As the servers take it: each field with its value, and how the two compare. */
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
