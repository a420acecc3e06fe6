/** The city that the app serves: for another one, these names and codes change. */
export const homeProvinceName = '澜东省'
export const homeCityName = 'Quenlo市'

/** Options for pickers: the city itself, then its districts. */
export const regions = [
  { label: homeCityName, value: '470100' },
  { label: '鹭洲区', value: '470102' },
  { label: '松陵区', value: '470103' },
  { label: '栖云区', value: '470104' },
  { label: '东屿区', value: '470105' },
  { label: '云浦县', value: '470121' },
  { label: '澄溪市', value: '470181' },
]
export const homeDistricts = regions.slice(1).map(({ label }) => label)

/** The cities of the province, in their official order. */
export const provinceCities = [
  homeCityName,
  ...['澜州市', '东澜市', '云港市', '青屿市', '临江市', '南屿市', '松澜市', '海岚市', '泉岭市', '明湖市'],
]

/** Default for users who haven't said where they live. */
export const defaultResidence = { province: homeProvinceName, city: homeCityName, area: '鹭洲区', street: '望潮街道' }

/** Centre of a map until a better one is known, in GCJ-02. */
export const homeCityCentre = { latitude: 31.2, longitude: 122.9 }

/** A district (`area`), with its city and province. */
export interface District {
  province: string
  city: string
  area: string
}
/** By province and city: the names of the districts. */
export type Districts = Record<string, Record<string, string[]>>
