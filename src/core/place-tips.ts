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
  // A place that is only a name lies nowhere, and arrives with lists in place of texts.
  return (answer.data.tips ?? []).filter(tip => typeof tip.location === 'string' && tip.location)
}
