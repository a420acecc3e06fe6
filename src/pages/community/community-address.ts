import { pickPlace } from '@/ui/maps/place-picker'

/** The address of a community, in the servers' field names. */
export interface CommunityAddress {
  province: string
  city: string
  area: string
  address: string
  lng: number
  lat: number
}

/** Lets the user choose the community's address on a map. The map opens at the present address. */
export async function pickCommunityAddress({
  lng,
  lat,
}: Pick<CommunityAddress, 'lng' | 'lat'>): Promise<CommunityAddress | undefined> {
  const isKnown = Number(lng) !== 0
  const place = await pickPlace(isKnown ? { longitude: Number(lng), latitude: Number(lat) } : undefined)
  if (!place) return undefined
  const { province, city, district: area, address, longitude, latitude } = place
  return { province, city, area, address, lng: longitude, lat: latitude }
}
