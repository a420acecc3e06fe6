import { endpoints, paged, photoUrl, say, type Fields } from '../../api'
import { placeOf } from '../../map/ground'
import { metresTo } from '../../map/places'
import { CITY, PROVINCE, samplePhoneNumber } from '../../data/city'
import {
  organisationOf,
  organisations,
  lotteryOutletOf,
  lotteryOutlets,
  fitnessStationOf,
  fitnessStations,
  type Organisation,
  type LotteryOutlet,
  type FitnessStation,
} from '../../data/places/directories'

const within = (address: string, district: string) => address.replace(district, '')

const outletRow = ({ ground: { id, name, address, photo: cover } }: LotteryOutlet) => ({
  id,
  title: name,
  coverimage: photoUrl(cover),
  addres: address,
})

const organisationRow = ({ id, name, icon, contact }: Organisation) => ({
  id,
  title: name,
  coverimage: photoUrl(`goods-${icon}`),
  logo: photoUrl(`goods-${icon}`),
  endtime_text: '',
  contacts: contact,
})

/** Returns the full address of a station's picture. Other endpoints only send the path. */
const coverOf = (name: string, { url }: Request) => new URL(photoUrl(name), url).href

const stationRow = (station: FitnessStation, place: Fields, request: Request) => ({
  id: station.id,
  title: station.name,
  coverimage: coverOf(station.photo, request),
  addres: station.address,
  number: station.items.length,
  distance: (metresTo(station.at, place) / 1000).toFixed(2),
})

const placeRecord = (district: string, at: FitnessStation['at']) => {
  const [lng, lat] = placeOf(at)
  return { province: PROVINCE, city: CITY, county: district, lng, lat }
}

/**
 * By user id: the latest search for stations. It has the user's place, which the request for a single station lacks.
 */
const latestSearches = new Map<number, Fields>()

export default endpoints({
  'GET /api/v1/kvra/Lottery/list': ({ fields }) => {
    const { keyword = '' } = fields
    return paged(
      lotteryOutlets()
        .filter(({ number, ground }) => (number + ground.name).includes(keyword))
        .map(outletRow),
      fields,
    )
  },
  'GET /api/v1/kvra/Lottery/detail': ({ fields }) => {
    const outlet = lotteryOutletOf(Number(fields.id))
    const { ground, number } = outlet
    return {
      ...outletRow(outlet),
      ...placeRecord(ground.district, ground.at),
      coverimage: photoUrl(`${ground.photo}-head`),
      addres: within(ground.address, ground.district),
      outlets: number,
      types_of: '电脑型,即开型',
      mobile: samplePhoneNumber(88_000_000 + Number(number.slice(-6))),
      areaimages: ['road-dusk-3', 'road-day-5'].map(photoUrl).join(','),
      content: `<p>营业时间 ${ground.open}。每一张彩票都有一部分用于修建城市里的健身公园和步道。</p><p>未满18周岁不得购买。</p>`,
    }
  },

  'GET /api/v1/kvra/Organizations/list': ({ fields }) => {
    const { keyword = '', countyname } = fields
    const found = organisations.filter(
      ({ name, district = '' }) => name.includes(keyword) && district === (countyname ?? ''),
    )
    return paged(found.map(organisationRow), fields)
  },
  'GET /api/v1/kvra/Organizations/detail': ({ fields }) => {
    const organisation = organisationOf(Number(fields.id))
    return {
      ...organisationRow(organisation),
      coverimage: photoUrl(organisation.photo),
      mobile: organisation.phone,
      content: organisation.about,
    }
  },

  'GET /api/Assessment/index': ({ user, fields, request }) => {
    const { keyword = '', countyname } = fields
    latestSearches.set(user.id, fields)
    const far = new Map(fitnessStations.map(station => [station, metresTo(station.at, fields)]))
    const found = fitnessStations
      .filter(({ name, district }) => name.includes(keyword) && (!countyname || district === countyname))
      .sort((a, b) => far.get(a)! - far.get(b)!)
    return { data: found.map(station => stationRow(station, fields, request)) }
  },
  'GET /api/Assessment/detail': ({ user, fields, request }) => {
    const station = fitnessStationOf(Number(fields.id))
    const { district, address, at, phone, hours, items, collectors } = station
    return {
      ...stationRow(station, latestSearches.get(user.id) ?? {}, request),
      ...placeRecord(district, at),
      coverimage: coverOf(`${station.photo}-head`, request),
      addres: within(address, district),
      start_time: hours[0],
      end_time: hours[1],
      mobile: phone,
      projects: items.join(','),
      iscollection: Number(collectors.has(user.id)),
    }
  },
  'GET /api/Assessment/collection': ({ user, fields }) => {
    const { collectors } = fitnessStationOf(Number(fields.id))
    if (collectors.delete(user.id)) return say('已取消收藏')
    collectors.add(user.id)
    return say('收藏成功')
  },
})
