/** A service point for runners, such as the bag drop. `longitude` holds latitude and longitude, as one text. */
export interface ServicePlace {
  address: string
  longitude: string
  /** HTML. */
  content: string
}
export const BLANK_PLACE: ServicePlace = { address: '', longitude: '', content: '' }
