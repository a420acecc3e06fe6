import { pickPlace } from '@/ui/maps/place-picker'

/** Where a community is at home, in the servers' words. */
export interface Site {
  province: string
  city: string
  area: string
  address: string
  lng: number
  lat: number
}

/** Lets the user choose it on the map, which opens where it has been so far. */
export async function pickSite({ lng, lat }: Pick<Site, 'lng' | 'lat'>): Promise<Site | undefined> {
  const isKnown = Number(lng) !== 0
  const place = await pickPlace(isKnown ? { longitude: Number(lng), latitude: Number(lat) } : undefined)
  if (!place) return undefined
  const { province, city, district: area, address, longitude, latitude } = place
  return { province, city, area, address, lng: longitude, lat: latitude }
}
