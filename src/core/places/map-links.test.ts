import { expect, test, vi } from 'vitest'
import { choose } from '@/platform/dialogs'
import { openPlace } from '@/platform/map-apps'
import { mapLinkOf, openInMapApp } from './map-links'

vi.mock('../config', () => ({ config: { tencentMapKey: 'KEY', appid: 'quenlo.sport' } }))
const os = vi.hoisted(() => vi.fn())
vi.mock('@/platform/system', () => ({ os, openApp: vi.fn() }))
vi.mock('@/platform/dialogs', () => ({ choose: vi.fn(), toast: vi.fn() }))

const place = { title: 'A&B#1', province: '澜东省', city: '', county: '', addres: '1号', lat: 31.2, lng: 122.9 }
const address = encodeURIComponent('澜东省1号')

test.each([
  ['腾讯地图', 'ios', `qqmap://map/marker?marker=coord:31.2,122.9;title:A%26B%231;addr:${address}&referer=KEY`],
  ['百度地图', 'ios', `baidumap://map/place/geocoderlocation=${address}&src=ios.quenlo.sport`],
  [
    '百度地图',
    'android',
    `baidumap://map/marker?location=31.2,122.9&title=A%26B%231&content=${address}&traffic=on&src=andr.baidu.openAPIdemo`,
  ],
  ['高德地图', 'android', `androidamap://viewMap?sourceApplication=tolvar&poiname=${address}&lat=31.2&lon=122.9&dev=0`],
])('builds the link that opens a place in the map app %s on %s', (app, system, link) => {
  os.mockReturnValue(system)
  expect(mapLinkOf(app, place)).toBe(link)
})

test('offers no map app for a place without coordinates', async () => {
  await openInMapApp({ ...place, lat: '0', lng: '' })
  await openPlace({ latitude: NaN, longitude: NaN, name: 'A' })
  expect(choose).not.toHaveBeenCalled()
})
