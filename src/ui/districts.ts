import { areaList } from '@vant/area-data'
import type { Places } from './pickers'

/** Adds the divisions of the country behind those that stand first. */
export function withCountry(first: Places): Places {
  const { province_list, city_list, county_list } = areaList
  // A place's code begins with that of the place it lies in.
  const within = (list: Record<string, string>, code: string) =>
    Object.entries(list).filter(([each]) => each.startsWith(code))
  const places = Object.entries(province_list).map(([province, name]) => [
    name,
    Object.fromEntries(
      within(city_list, province.slice(0, 2)).map(([city, name]) => [
        name,
        within(county_list, city.slice(0, 4)).map(([, name]) => name),
      ]),
    ),
  ])
  return { ...first, ...(Object.fromEntries(places) as Places) }
}
