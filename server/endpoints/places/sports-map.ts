import { endpoints, paged, photoUrl, refuse, type Fields } from '../../api'
import { placeOf, pointOf, type Point } from '../../map/ground'
import { metresTo } from '../../map/places'
import { groundsOf, grounds, type GroundKind } from '../../data/places/grounds'
import { instructors } from '../../data/places/instructors'
import { routeOf, routes, trackOf, type SportsRoute } from '../../data/training/routes'
import { venueOf, venues, type Venue } from '../../data/places/venues'
import type { WorkoutKindNumber } from '../../data/training/workouts'

/** The kinds of places on the map. They decide which page opens. */
const VENUE = 1
const ROUTE = 2

interface Spot {
  id: number
  datatype: number
  title: string
  at: Point
  b_hours: string
  address: string
  cover: string
}

const ofVenue = ({ id, name, at, open, address, photo: cover }: Venue): Spot => ({
  id,
  datatype: VENUE,
  title: name,
  at,
  b_hours: open,
  address,
  cover: photoUrl(cover),
})

const ofRoute = (route: SportsRoute): Spot => ({
  id: route.id,
  datatype: ROUTE,
  title: route.title,
  at: pointOf(trackOf(route)[0] ?? placeOf([0, 0])),
  b_hours: '全天开放',
  address: route.address,
  cover: photoUrl(route.told?.photos[0] ?? route.cover ?? 'road-spring-4'),
})

const venuesWithInstructors = () => instructors.flatMap(({ gym }) => (gym?.state === 'attached' ? gym.venue : []))

const venuesFor = (sport: string, ...kinds: GroundKind[]) => [
  ...venues.filter(({ sports }) => sports.includes(sport)),
  ...groundsOf(...kinds),
]

interface Layer {
  title: string
  icon: string
  /** The app also finds the picture of the layer's markers by this id. */
  id: number
  datatype: number
  spots(): Spot[]
}

const venueLayer = (id: number, title: string, icon: string, found: () => Venue[]): Layer => ({
  id,
  title,
  icon,
  datatype: VENUE,
  spots: () => found().map(ofVenue),
})
const routeLayer = (id: number, title: string, icon: string, kind: WorkoutKindNumber): Layer => ({
  id,
  title,
  icon,
  datatype: ROUTE,
  spots: () => routes.filter(route => route.kind === kind).map(ofRoute),
})

/** The layers of the map. The first group is shown below the map, the others after a tap. */
const layerGroups: { title: string; layers: Layer[] }[] = [
  {
    title: '常用',
    layers: [
      venueLayer(1, '健身公园', 'park-mint', () => groundsOf('健身公园')),
      venueLayer(2, '健身房', 'barbell-blue', () => venuesFor('健身', '百姓健身房')),
      venueLayer(3, '体育场馆', 'court-basketball-sun', () => [
        ...venues.filter(({ category }) => category === 1 || category === 4),
        ...groundsOf('文体中心'),
      ]),
      venueLayer(4, '游泳馆', 'swimming-pool-blue', () => venuesFor('游泳', '游泳馆')),
    ],
  },
  {
    title: '运动路线',
    layers: [
      routeLayer(9, '跑步路线', 'sneaker-move-coral', 2),
      routeLayer(10, '骑行路线', 'bicycle-blue', 4),
      routeLayer(11, '徒步路线', 'mountains-mint', 3),
    ],
  },
  {
    title: '球类',
    layers: [
      venueLayer(6, '足球场', 'soccer-ball-mint', () => venuesFor('足球', '足球场')),
      venueLayer(7, '羽毛球馆', 'racquet-violet', () => venuesFor('羽毛球', '羽毛球馆')),
      venueLayer(8, '乒乓球室', 'ping-pong-coral', () => venuesFor('乒乓球', '乒乓球室')),
      venueLayer(14, '网球场', 'tennis-ball-mint', () => venuesFor('网球', '网球场')),
      venueLayer(15, '排球场', 'volleyball-sun', () => groundsOf('排球场')),
    ],
  },
  {
    title: '便民服务',
    layers: [
      venueLayer(13, '指导员驻点', 'chalkboard-teacher-violet', venuesWithInstructors),
      venueLayer(12, '体彩网点', 'ticket-sun', () => groundsOf('体彩网点')),
      venueLayer(17, '急救点', 'first-aid-kit-coral', () => groundsOf('急救点')),
      venueLayer(18, '洗手间', 'toilet-blue', () => groundsOf('洗手间')),
      venueLayer(19, '饮水点', 'drop-blue', () => groundsOf('饮水点')),
    ],
  },
]

function recordOf({ at, ...spot }: Spot, place: Fields) {
  const [lng, lat] = placeOf(at)
  return { ...spot, lng, lat, distance: metresTo(at, place) }
}

export default endpoints({
  'GET /api/v1/kvra/sports_map/mapClassList': () =>
    layerGroups.map(({ title, layers }) => ({
      title,
      child_data: layers.map(({ id, title, icon, datatype }) => ({
        title,
        icon_image: photoUrl(`tile-${icon}`),
        datatype,
        ball_cid: id,
      })),
    })),
  'POST /api/v1/kvra/sports_map/mapData': ({ fields }) => {
    const layer = layerGroups.flatMap(({ layers }) => layers).find(({ id }) => id === Number(fields.cid))
    return (layer ?? refuse('分类不存在')).spots().map(({ id, title, at }) => {
      const [lng, lat] = placeOf(at)
      return { id, title, lng, lat }
    })
  },
  'GET /api/v1/kvra/sports_map/mapPointDetail': ({ fields }) => {
    const id = Number(fields.id)
    const spot = Number(fields.datatype) === ROUTE ? ofRoute(routeOf(id)) : ofVenue(venueOf(id))
    return recordOf(spot, fields)
  },
  'POST /api/v1/kvra/sports_map/mapSearch': ({ fields }) => {
    const { keyword = '' } = fields
    const found = [...[...venues, ...grounds].map(ofVenue), ...routes.map(ofRoute)]
      .filter(({ title, address }) => (title + address).includes(keyword))
      .map(spot => recordOf(spot, fields))
    return paged(
      found.sort((a, b) => a.distance - b.distance),
      fields,
    )
  },
})
