import { expect, it, vi } from 'vitest'
import { request } from '@/platform/http'
import { drivingRoute } from './driving-route'

vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: vi.fn() }))

const answer = (data: unknown) => vi.mocked(request).mockResolvedValueOnce({ statusCode: 200, header: {}, data })
const places = [122.1, 122.2, 122.3, 122.4].map(longitude => ({ longitude, latitude: 31 }))

it('requests a route through all places, and joins its parts in order', async () => {
  answer({ paths: [{ steps: [{ polyline: '122.1,31;122.2,31.1' }, { polyline: '122.4,31;' }] }, { steps: [] }] })
  expect(await drivingRoute(places)).toEqual([
    { longitude: 122.1, latitude: 31 },
    { longitude: 122.2, latitude: 31.1 },
    { longitude: 122.4, latitude: 31 },
  ])
  expect(vi.mocked(request).mock.lastCall![0].data).toMatchObject({
    origin: '122.1,31',
    destination: '122.4,31',
    waypoints: '122.2,31;122.3,31',
  })
})

it('returns an empty list if the map service finds no route between two places', async () => {
  answer({ paths: [] })
  expect(await drivingRoute([places[0], places[3]])).toEqual([])
  expect(vi.mocked(request).mock.lastCall![0].data).toMatchObject({ waypoints: '' })
})
