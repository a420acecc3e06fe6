import { request } from '@/platform/http'
import { config } from './config'

/** A place as the map service suggests it. */
export interface PlaceTip {
  name: string
  /** Some have none. */
  address: string
  /** Longitude and latitude, with a comma between. */
  location: string
  adcode: string
}

/** Suggests places for what somebody has typed so far, those near a region first where one is given. */
export async function placeTips(keywords: string, region: { location?: string; adcode?: string } = {}) {
  const { location, adcode: city } = region
  const answer = await request<{ tips?: PlaceTip[] }>({
    url: config.placeTips,
    data: { key: config.amapkey || undefined, keywords, location, city },
  })
  // What the service doesn't know arrives as an empty list. A place that is only a name lies nowhere.
  return (answer.data.tips ?? [])
    .map(tip => ({ ...tip, address: String(tip.address ?? ''), location: String(tip.location ?? '') }))
    .filter(({ location }) => location)
}
