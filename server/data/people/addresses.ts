import { refuse } from '../../refusal'
import { CITY, PROVINCE } from '../city'
import { recordsOfPeople } from '../records'
import { sampleUsers } from './people'

/** A delivery address. */
export interface Address {
  id: number
  person: number
  name: string
  mobile: string
  province: string
  city: string
  district: string
  /** Street, number and door. */
  address: string
  /** Name of the place, if it was picked on the map. */
  place: string
  adcode: string
  citycode: string
  /** Longitude and latitude, separated by a comma; may be empty. */
  location: string
  isDefault: boolean
}

const addresses = recordsOfPeople<Address>()
let lastId = 0

/** A person's addresses, the default one first. */
export const addressesOf = (person: number) =>
  addresses.filter(address => address.person === person).sort((a, b) => Number(b.isDefault) - Number(a.isDefault))

export const addressOf = (person: number, id: number) =>
  addresses.find(address => address.person === person && address.id === id) ?? refuse('收货地址不存在')

/** Adds an address, or changes the one with that id. Of a person's addresses, exactly one is the default. */
export function saveAddress(person: number, { id, ...given }: Partial<Omit<Address, 'person'>>) {
  const address = id ? addressOf(person, id) : newAddress(person)
  Object.assign(address, given)
  if (!id) addresses.push(address)
  const others = addressesOf(person).filter(other => other !== address)
  if (address.isDefault) others.forEach(other => (other.isDefault = false))
  else if (!others.some(({ isDefault }) => isDefault)) address.isDefault = true
  return address
}

export function removeAddress(person: number, id: number) {
  const [removed] = addresses.splice(addresses.indexOf(addressOf(person, id)), 1)
  const [next] = addressesOf(person)
  if (removed?.isDefault && next) next.isDefault = true
}

const newAddress = (person: number): Address => ({
  id: ++lastId,
  person,
  name: '',
  mobile: '',
  province: '',
  city: '',
  district: '',
  address: '',
  place: '',
  adcode: '',
  citycode: '',
  location: '',
  isDefault: false,
})

const { qing, zhe } = sampleUsers
const SAMPLE_REGION = { province: PROVINCE, city: CITY, district: '鹭洲区', adcode: '470102', citycode: '0470' }
saveAddress(qing.id, {
  ...SAMPLE_REGION,
  name: '许青禾',
  mobile: qing.mobile,
  address: '清波街28号3栋1202',
  place: '望潮里',
  location: '122.903146,31.194499',
  isDefault: true,
})
saveAddress(qing.id, {
  ...SAMPLE_REGION,
  name: '许青禾',
  mobile: qing.mobile,
  address: '文津路66号江岸大厦9层',
  place: '江岸大厦',
  location: '122.915731,31.207214',
})
saveAddress(zhe.id, { ...SAMPLE_REGION, name: '陈哲', mobile: zhe.mobile, address: '南浦路112号', place: '南浦公寓' })
