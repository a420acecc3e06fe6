import { request } from '@/platform/http'
import { config } from '../config'

/** A place as the map service suggests it. */
export interface PlaceSuggestion {
  name: string
  /** Empty for some places. */
  address: string
  /** Longitude and latitude, with a comma between. */
  location: string
  adcode: string
}

/** Suggests places for the text typed so far. If a region is given, places near it come first. */
export async function suggestPlaces(keywords: string, region: { location?: string; adcode?: string } = {}) {
  const { location, adcode: city } = region
  const answer = await request<{ tips?: PlaceSuggestion[] }>({
    url: config.placeTips,
    data: { key: config.amapkey || undefined, keywords, location, city },
  })
  // The map service sends an empty list in place of an unknown text, such as an address. Suggestions without a position
  // are left out.
  return (answer.data.tips ?? [])
    .map(tip => ({ ...tip, address: String(tip.address ?? ''), location: String(tip.location ?? '') }))
    .filter(({ location }) => location)
}
