/** A user's delivery address, as the shop's servers store it. */
export interface DeliveryAddress {
  id?: number
  name: string
  mobile: string
  /** 1 for the address that is used unless the user chooses another. */
  default: number
  country: string
  province: string
  city: string
  citycode: string
  district: string
  adcode: string
  /** Province, city and district in one text. */
  formatted_address: string
  /** Street, number and door. */
  address: string
  /** Name of the suggested place that the user has chosen; empty if they typed the address. */
  address_name: string
  /** Longitude and latitude, with a comma between. */
  location: string
}

export const emptyAddress: DeliveryAddress = {
  name: '',
  mobile: '',
  default: 0,
  country: '',
  province: '',
  city: '',
  citycode: '',
  district: '',
  adcode: '',
  formatted_address: '',
  address: '',
  address_name: '',
  location: '',
}
