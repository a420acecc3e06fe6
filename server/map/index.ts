import { Hono } from 'hono'
import { placeOf, roads, type Place } from './ground'
import { altitudeOf, findPlaces, describePlace } from './places'
import { drawTile } from './tiles'
import { routeBetween } from './driving-route'

const readPlace = (text: string): Place => {
  const [longitude = NaN, latitude = NaN] = text.split(',').map(parseFloat)
  return [longitude, latitude]
}

const drawnTiles = new Map<string, string>()

/** The city's own map service. Points are GCJ-02, as the phone's map has them. */
export const map = new Hono()
  .get('/tiles/:zoom/:column/:row', c => {
    const key = c.req.path
    const [zoom, column, row] = ['zoom', 'column', 'row'].map(name => parseInt(c.req.param(name) ?? ''))
    if ([zoom, column, row].some(Number.isNaN)) return c.text('没有这块地图', 400)
    if (!drawnTiles.has(key)) {
      if (drawnTiles.size > 3000) drawnTiles.clear()
      drawnTiles.set(key, drawTile(zoom!, column!, row!))
    }
    return c.body(drawnTiles.get(key)!, 200, { 'content-type': 'image/svg+xml', 'cache-control': 'max-age=3600' })
  })
  .get('/regeo', c => {
    const place = readPlace(c.req.query('location') ?? '')
    if (!place.every(Number.isFinite)) return c.json({ msg: '坐标不正确' }, 400)
    const { street, streetNum: number, name, ...area } = describePlace(place)
    const addressComponent = { ...area, citycode: '0470', streetNumber: { street, number }, building: { name } }
    return c.json({ status: '1', regeocode: { addressComponent } })
  })
  // Returns the path along which the app moves its sample runner, with the altitudes.
  .get('/runner', c => {
    const { line } = roads.find(({ name }) => name === '鸢江北岸绿道')!
    return c.json(line.map(placeOf).map(place => [...place, altitudeOf(place)]))
  })
  .get('/route', c => {
    const { origin = '', destination = '', waypoints = '' } = c.req.query()
    const places = [origin, ...waypoints.split(';').filter(Boolean), destination].map(readPlace)
    if (places.flat().some(Number.isNaN)) return c.json({ msg: '坐标不正确' }, 400)
    const steps = places.slice(1).map((place, at) => ({ polyline: routeBetween(places[at]!, place).join(';') }))
    return c.json({ paths: [{ steps }] })
  })
  .get('/tips', c => c.json({ tips: findPlaces(c.req.query('keywords') ?? '') }))
