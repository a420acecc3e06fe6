import { ask, choose } from '@/platform/dialogs'
import { hasMapPosition, showNoMapPosition } from '@/platform/map-apps'
import { openApp, os } from '@/platform/system'
import { config } from '../config'

export interface ListedPlace {
  title: string
  /** The street. In the full address, it follows `province`, `city` and `county`. */
  addres: string
  province: string
  city: string
  county: string
  lat: number | string
  lng: number | string
}

interface Target {
  /** Name of the place, already escaped for the link, as is `address`. */
  name: string
  address: string
  lat: number | string
  lng: number | string
}
type Link = (target: Target) => string

const tencent: Link = ({ name, address, lat, lng }) =>
  `qqmap://map/marker?marker=coord:${lat},${lng};title:${name};addr:${address}&referer=${config.tencentMapKey}`

/** By map app and phone system: the link that opens a place in the app. */
const mapAppLinks: Record<string, { android: Link; ios: Link }> = {
  腾讯地图: { android: tencent, ios: tencent },
  百度地图: {
    android: ({ name, address, lat, lng }) =>
      `baidumap://map/marker?location=${lat},${lng}&title=${name}&content=${address}&traffic=on&src=andr.baidu.openAPIdemo`,
    ios: ({ address }) => `baidumap://map/place/geocoderlocation=${address}&src=ios.${config.appid}`,
  },
  高德地图: {
    android: ({ address, lat, lng }) =>
      `androidamap://viewMap?sourceApplication=tolvar&poiname=${address}&lat=${lat}&lon=${lng}&dev=0`,
    ios: ({ address, lat, lng }) =>
      `iosamap://viewMap?sourceApplication=applicationName&poiname=${address}&lat=${lat}&lon=${lng}&dev=0`,
  },
}

/**
 * Returns the link that opens a place in a map app. Name and address are escaped here, and only once: an "&" or "#" in
 * them would end the link early.
 */
export function mapLinkOf(app: string, { title, province, city, county, addres, lat, lng }: ListedPlace) {
  const address = encodeURIComponent(province + city + county + addres)
  return mapAppLinks[app][os()]({ name: encodeURIComponent(title), address, lat, lng })
}

/** Lets the user choose a map app, and opens the place in it. */
export async function openInMapApp(place: ListedPlace) {
  if (!hasMapPosition(place)) return showNoMapPosition()
  const apps = Object.keys(mapAppLinks)
  const app = apps[await choose(apps, '选择地图应用')]
  if (app && !(await openApp(mapLinkOf(app, place))))
    await ask({ content: '本机未安装指定的地图应用', showCancel: false })
}
