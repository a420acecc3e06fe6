import { areaList } from '@vant/area-data'
import { homeCityName, homeProvinceName, regions, type District, type Districts } from '@/core/places/city'

/** Adds all provinces of the country, with their cities and districts, after the given ones. */
export function withAllProvinces(first: Districts): Districts {
  const { province_list, city_list, county_list } = areaList
  // The code of a city begins like that of its province, and the code of a district like that of its city.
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
  return { ...first, ...(Object.fromEntries(places) as Districts) }
}

/** These cities have no districts. `areaList` gives their towns codes that no map knows, so the city's code is used. */
const CITIES_WITHOUT_DISTRICTS = ['441900', '442000', '460400', '620200']

/** Official code of a district, or of its city if the district has none. */
export function codeOf({ province, city, area }: District) {
  if (city === homeCityName) return regions.find(({ label }) => label === area)?.value ?? regions[0].value
  const { province_list, city_list, county_list } = areaList
  const find = (list: Record<string, string>, name: string, within = '') =>
    Object.keys(list).find(code => list[code] === name && code.startsWith(within)) ?? ''
  const cityCode = find(city_list, city, find(province_list, province).slice(0, 2))
  return (!CITIES_WITHOUT_DISTRICTS.includes(cityCode) && find(county_list, area, cityCode.slice(0, 4))) || cityCode
}

/** The district with this code; undefined if it is the code of something else, such as a city. */
export function districtOf(code: string): District | undefined {
  const home = regions.slice(1).find(({ value }) => value === code)
  if (home) return { province: homeProvinceName, city: homeCityName, area: home.label }
  const { province_list, city_list, county_list } = areaList
  const area = county_list[code]
  return area
    ? { province: province_list[`${code.slice(0, 2)}0000`], city: city_list[`${code.slice(0, 4)}00`], area }
    : undefined
}
