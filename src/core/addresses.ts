/** Where somebody wants things sent to, as the shop's servers keep it. */
export interface Address {
  id?: number
  name: string
  mobile: string
  /** 1 the one that is taken unless another is chosen. */
  default: number
  country: string
  province: string
  city: string
  citycode: string
  district: string
  adcode: string
  /** The region in words. */
  formatted_address: string
  /** Street, number and door. */
  address: string
  /** Name of the place there, where it was suggested. */
  address_name: string
  /** Longitude and latitude, with a comma between. */
  location: string
}

export const emptyAddress: Address = {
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
