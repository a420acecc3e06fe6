import { areaList } from '@vant/area-data'
import { homeCityName, homeProvinceName, regions, type District, type Districts } from '@/core/city'

/** Adds the divisions of the country behind those that stand first. */
export function withCountry(first: Districts): Districts {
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
  return { ...first, ...(Object.fromEntries(places) as Districts) }
}

/** Cities without districts: the numbers of their towns are known to nobody else, least of all to a map. */
const UNDIVIDED = ['441900', '442000', '460400', '620200']

/** The number by which the country knows a district, or else its city. */
export function codeOf({ province, city, area }: District) {
  if (city === homeCityName) return regions.find(({ label }) => label === area)?.value ?? regions[0].value
  const { province_list, city_list, county_list } = areaList
  const find = (list: Record<string, string>, name: string, within = '') =>
    Object.keys(list).find(code => list[code] === name && code.startsWith(within)) ?? ''
  const cityCode = find(city_list, city, find(province_list, province).slice(0, 2))
  return (!UNDIVIDED.includes(cityCode) && find(county_list, area, cityCode.slice(0, 4))) || cityCode
}

/** The district with that number; nothing where it is another place's. */
export function districtOf(code: string): District | undefined {
  const home = regions.slice(1).find(({ value }) => value === code)
  if (home) return { province: homeProvinceName, city: homeCityName, area: home.label }
  const { province_list, city_list, county_list } = areaList
  const area = county_list[code]
  return area
    ? { province: province_list[`${code.slice(0, 2)}0000`], city: city_list[`${code.slice(0, 4)}00`], area }
    : undefined
}
