import { choose, toast } from './dialogs'
import { openOutside } from './system'

export interface NamedPlace {
  latitude: number
  longitude: number
  name: string
  address?: string
}

/**
 * Whether a place has a position. If nobody has marked it on a map, servers send 0 or nothing, which would lead into
 * the sea.
 */
export const hasMapPosition = ({ lat, lng }: { lat: number | string; lng: number | string }) =>
  !!Number(lat) && !!Number(lng)
export const showNoMapPosition = () => toast('这个地点没有地图位置，无法导航')

/** Each `address` opens the map app or, if the phone doesn't have that app, a web page with the same map. */
const MAP_APPS: { name: string; address: string; query(place: NamedPlace): Record<string, string> }[] = [
  {
    name: '高德地图',
    address: 'https://uri.amap.com/marker',
    query: ({ latitude, longitude, name }) => ({ position: `${longitude},${latitude}`, name, callnative: '1' }),
  },
  {
    name: '百度地图',
    address: 'https://api.map.baidu.com/marker',
    query: ({ latitude, longitude, name, address }) => ({
      location: `${latitude},${longitude}`,
      title: name,
      content: address || name,
      coord_type: 'gcj02',
      output: 'html',
      src: 'quenlo',
    }),
  },
  {
    name: '腾讯地图',
    address: 'https://apis.map.qq.com/uri/v1/marker',
    query: ({ latitude, longitude, name, address }) => ({
      marker: `coord:${latitude},${longitude};title:${name};addr:${address || name}`,
      referer: 'quenlo',
    }),
  },
]

/** Shows a place in a map app of the user's choice, which leads the way there. */
export async function openPlace(place: NamedPlace) {
  if (!hasMapPosition({ lat: place.latitude, lng: place.longitude })) return showNoMapPosition()
  const map = MAP_APPS[
    await choose(
      MAP_APPS.map(({ name }) => name),
      place.name,
    )
  ] as (typeof MAP_APPS)[number] | undefined
  if (map) openOutside(`${map.address}?${new URLSearchParams(map.query(place))}`)
}
