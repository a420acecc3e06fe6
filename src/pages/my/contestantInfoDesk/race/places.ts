/** Where something is done for runners. The servers write its latitude and longitude into one text. */
export interface ServicePlace {
  address: string
  longitude: string
  /** Markup. */
  content: string
}
export const PLACE: ServicePlace = { address: '', longitude: '', content: '' }
