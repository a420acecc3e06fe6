import { expect, test, vi } from 'vitest'
import { request } from './http'
import {
  fetchAddressAt,
  clearWatch,
  isLocationRefused,
  addressText,
  locationPermission,
  watchLocation,
} from './location'

vi.mock('./http', () => ({ request: vi.fn() }))

test.each([
  [
    { province: '浙江省', city: '杭州市', district: '西湖区', streetNumber: { street: '文一路', number: '5号' } },
    '浙江省杭州市西湖区文一路5号',
  ],
  // The map provider sends an empty list for each field that it doesn't know.
  [
    {
      province: '上海市',
      city: [],
      district: '黄浦区',
      township: '外滩街道',
      streetNumber: { street: [], number: [] },
    },
    '上海市黄浦区外滩街道',
  ],
  [{ province: [], city: [] }, undefined],
])('writes the address %j as %s', async (addressComponent, line) => {
  vi.mocked(request).mockResolvedValue({ statusCode: 200, header: {}, data: { regeocode: { addressComponent } } })
  const address = await fetchAddressAt({ longitude: 120.1, latitude: 30.2 })
  expect(address && addressText(address)).toBe(line)
  expect(vi.mocked(request).mock.lastCall![0].data).toMatchObject({ location: '120.100000,30.200000' })
})

test('reports the location as denied after the user refuses access, until a position arrives', async () => {
  let found: PositionCallback = () => {}
  let failed: PositionErrorCallback = () => {}
  const geolocation = {
    watchPosition(success: PositionCallback, failure: PositionErrorCallback) {
      ;[found, failed] = [success, failure]
    },
    clearWatch() {},
  }
  vi.stubGlobal('navigator', { geolocation, permissions: { query: async () => ({ state: 'prompt' }) } })
  const watch = watchLocation({}, () => {})
  failed({ code: 3 } as GeolocationPositionError)
  expect(await locationPermission()).toBe('prompt')
  failed({ code: 1 } as GeolocationPositionError)
  expect([isLocationRefused.value, await locationPermission()]).toEqual([true, 'denied'])
  found({ coords: { longitude: 122, latitude: 31 }, timestamp: 0 } as GeolocationPosition)
  expect([isLocationRefused.value, await locationPermission()]).toEqual([false, 'prompt'])
  clearWatch(watch)
})
