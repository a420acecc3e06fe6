/**
 * A point of the sample city, in metres east and north of the bridge 望潮桥. The city has a river that comes from the
 * hills, turns through the town and meets the sea opposite an island.
 */
export type Point = readonly [east: number, north: number]
export type Place = readonly [longitude: number, latitude: number]

/** The place of 望潮桥, in GCJ-02. It is really at sea, so that the sample city covers no real one. */
export const cityLatitude = 31.2
const CENTRE: Place = [122.9, cityLatitude]
const METRES_PER_LATITUDE = 110_900
const METRES_PER_LONGITUDE = 95_350

export const placeOf = ([east, north]: Point): Place => [
  Math.round((CENTRE[0] + east / METRES_PER_LONGITUDE) * 1e6) / 1e6,
  Math.round((CENTRE[1] + north / METRES_PER_LATITUDE) * 1e6) / 1e6,
]
export const pointOf = ([longitude, latitude]: Place): Point => [
  (longitude - CENTRE[0]) * METRES_PER_LONGITUDE,
  (latitude - CENTRE[1]) * METRES_PER_LATITUDE,
]

/** Metres between two points of the city, which is taken as flat. */
export const distance = ([a, b]: Point, [c, d]: Point) => Math.hypot(a - c, b - d)

const EARTH_RADIUS_M = 6_371_000
const radians = (degrees: number) => (degrees * Math.PI) / 180

/** Metres between two places anywhere on earth, as people also use the app when they travel. */
export function metresBetween([east, north]: Place, [toEast, toNorth]: Place) {
  const [from, to] = [radians(north), radians(toNorth)]
  const across = Math.sin((to - from) / 2) ** 2
  const along = Math.cos(from) * Math.cos(to) * Math.sin(radians(toEast - east) / 2) ** 2
  return 2 * EARTH_RADIUS_M * Math.asin(Math.sqrt(across + along))
}

export const trackLengthM = (track: Place[]) =>
  track.reduce((sum, place, at) => sum + (at ? metresBetween(track[at - 1]!, place) : 0), 0)

/** Reads points written as "east,north east,north …". */
const points = (text: string) =>
  text.split(' ').map((pair): Point => {
    const [east, north] = pair.split(',').map(Number)
    return [east!, north!]
  })

/** A smooth line through the points, with further points about every 30 m. */
export function smoothLine(points: readonly Point[], isClosed = false): Point[] {
  const count = points.length
  const at = (index: number) =>
    isClosed ? points.at(index % count)! : points[Math.min(Math.max(index, 0), count - 1)]!
  const smooth: Point[] = []
  for (let i = 0; i < (isClosed ? count : count - 1); i++) {
    const [before, from, to, after] = [at(i - 1), at(i), at(i + 1), at(i + 2)]
    const steps = Math.min(Math.ceil(distance(from, to) / 30), 60)
    for (let step = 0; step < steps; step++) {
      const t = step / steps
      const between = (axis: 0 | 1) =>
        from[axis] +
        0.5 *
          t *
          (to[axis] -
            before[axis] +
            t *
              (2 * before[axis] -
                5 * from[axis] +
                4 * to[axis] -
                after[axis] +
                t * (3 * (from[axis] - to[axis]) + after[axis] - before[axis])))
      smooth.push([between(0), between(1)])
    }
  }
  return isClosed ? smooth : [...smooth, points.at(-1)!]
}

/** A line beside another one, `offset` metres to its left, or to its right if that is negative. */
export const parallelLine = (line: readonly Point[], offset: (at: Point) => number): Point[] =>
  line.map((point, index) => {
    const [from, to] = [line[Math.max(index - 1, 0)]!, line[Math.min(index + 1, line.length - 1)]!]
    const length = distance(from, to)
    const by = offset(point)
    return [point[0] - ((to[1] - from[1]) / length) * by, point[1] + ((to[0] - from[0]) / length) * by]
  })

const ring = ([east, north]: Point, width: number, height: number, wobble = 0.12): Point[] =>
  smoothLine(
    Array.from({ length: 9 }, (_, i): Point => {
      const angle = (i / 9) * 2 * Math.PI
      const reach = 1 + wobble * Math.sin(i * 4.1 + east)
      return [east + width * reach * Math.cos(angle), north + height * reach * Math.sin(angle)]
    }),
    true,
  )

/** 鸢江, from its spring to the sea. */
export const river = smoothLine(
  points(
    '-60000,19000 -34000,13500 -21000,8600 -14500,5900 -10800,3500 -8000,3600 -5600,2700 -3500,700 -1600,-250 0,0 1500,850 3200,950 4900,150 6500,-900 8500,-1350 11000,-1300 14000,-1500',
  ),
)

/** The river is 200 m wide in the town and opens towards the sea. */
const halfWidth = ([east]: Point) => (east < -5000 ? 70 : 100) + Math.max(0, east - 6000) * 0.09

const bank = (away: number) => (point: Point) => halfWidth(point) + away
const northBank = (away: number) => parallelLine(river, bank(away))
const southBank = (away: number) => parallelLine(river, point => -bank(away)(point))

const inTown = (line: Point[]) => line.filter(([east]) => east > -7000 && east < 9300)

const coast = smoothLine(
  points(
    '14000,90000 9000,60000 13500,34000 10500,20000 12200,12500 10200,7600 10900,3600 10300,600 10300,-3200 11200,-5600 9800,-9800 12600,-17000 10000,-32000 15000,-60000 12000,-90000',
  ),
)

export interface Area {
  kind: 'sea' | 'water' | 'land' | 'town' | 'park' | 'hill' | 'ridge' | 'peak' | 'sand' | 'track' | 'field'
  outline: Point[]
}

const town = (outline: string): Area => ({ kind: 'town', outline: smoothLine(points(outline), true) })
const park = (middle: Point, width: number, height: number): Area => ({
  kind: 'park',
  outline: ring(middle, width, height),
})
const mountain = (middle: Point, width: number, height: number): Area[] => [
  { kind: 'hill', outline: ring(middle, width, height) },
  { kind: 'ridge', outline: ring([middle[0] + width * 0.05, middle[1] + height * 0.08], width * 0.62, height * 0.6) },
  { kind: 'peak', outline: ring([middle[0] + width * 0.1, middle[1] + height * 0.12], width * 0.28, height * 0.26) },
]

/** An athletics track: 400 m round a field. */
const stadium = ([east, north]: Point): Area[] =>
  (
    [
      ['track', 46],
      ['field', 34],
    ] as const
  ).map(([kind, radius]) => ({
    kind,
    outline: Array.from({ length: 48 }, (_, i): Point => {
      const angle = (i / 48) * 2 * Math.PI
      return [east + Math.sign(Math.cos(angle)) * 42 + radius * Math.cos(angle), north + radius * Math.sin(angle)]
    }),
  }))

/** The areas of the map, in the order in which they are drawn. */
export const areas: Area[] = [
  town(
    '-6600,1900 -4300,4300 -1500,4700 1800,5200 5200,4100 9000,3100 9700,700 9300,-2600 6400,-4300 2600,-5200 -1200,-4900 -2900,-2700 -5100,-900',
  ),
  town('-7600,7400 -5200,8900 -3400,7900 -4300,6100 -6500,5900'),
  town('-1800,-11000 700,-9900 1700,-11700 -300,-12800'),
  town('-16300,3300 -14300,4200 -12900,2600 -15100,1500'),
  ...mountain([-5600, -4700], 2500, 2100),
  ...mountain([-9300, -1500], 1500, 1300),
  ...mountain([-8300, 11300], 3600, 1700),
  ...mountain([4300, -9300], 2100, 1300),
  park([900, -420], 420, 170),
  park([-2150, 480], 460, 210),
  park([3650, 3150], 1000, 820),
  park([6900, 800], 480, 330),
  park([-1300, 2900], 300, 260),
  park([1750, -2900], 380, 300),
  park([-4300, 700], 330, 220),
  park([-5400, 7400], 420, 260),
  { kind: 'park', outline: [...inTown(northBank(0)), ...inTown(northBank(78)).reverse()] },
  { kind: 'park', outline: [...inTown(southBank(0)), ...inTown(southBank(78)).reverse()] },
  { kind: 'sea', outline: [...coast, [400_000, -90000], [400_000, 90000]] },
  { kind: 'water', outline: [...northBank(0), ...southBank(0).reverse()] },
  { kind: 'water', outline: ring([3650, 3150], 640, 480) },
  { kind: 'water', outline: ring([-14600, -2300], 1300, 700) },
  { kind: 'sand', outline: ring([14300, 2100], 1750, 1160) },
  { kind: 'land', outline: ring([14300, 2150], 1650, 1060) },
  town('13300,2300 14100,2850 15000,2500 14700,1700 13700,1600'),
  park([14900, 1750], 330, 240),
  ...stadium([2080, -1240]),
  ...stadium([-2860, 3060]),
]

export interface Road {
  name: string
  kind: 'fast' | 'main' | 'street' | 'path'
  line: Point[]
}

const road = (kind: Road['kind'], name: string, line: string): Road => ({ kind, name, line: smoothLine(points(line)) })

const loop = (kind: Road['kind'], name: string, middle: Point, width: number, height: number): Road => {
  const line = ring(middle, width, height)
  return { kind, name, line: [...line, line[0]!] }
}

/** The roads of the city. They are drawn after the water, which makes bridges. */
export const roads: Road[] = [
  { kind: 'path', name: '鸢江北岸绿道', line: inTown(northBank(22)) },
  { kind: 'path', name: '鸢江南岸绿道', line: inTown(southBank(22)) },
  loop('path', '澄湖环道', [3650, 3150], 700, 535),
  road(
    'path',
    '栖云山步道',
    '-3300,-3250 -3900,-3500 -4300,-4150 -4900,-4000 -5250,-4500 -5800,-4350 -6500,-4900 -7200,-4700',
  ),
  { kind: 'street', name: '鸢江北路', line: inTown(northBank(90)) },
  { kind: 'street', name: '鸢江南路', line: inTown(southBank(90)) },
  road('street', '白鹭路', '-3600,2400 -3480,700 -3300,-900 -2700,-2300'),
  road('street', '钟楼路', '-1250,4400 -1150,2100 -1080,260'),
  road('street', '文津路', '1500,4900 1450,2600 1560,860 1450,-1200 1150,-4600'),
  road('street', '学府路', '-5800,3700 -3400,3500 -800,3650 1480,3600 2500,3900'),
  road('street', '槐荫路', '-4600,2450 -2300,2050 150,1750 2300,1900 4700,1650 7000,1800'),
  road('street', '体育路', '-900,-1350 1470,-1050 3300,-1150 5200,-1500'),
  road('street', '清波街', '-2900,-700 -1300,-900 -130,-820 1480,-560 3150,-250 4500,-550'),
  road('street', '南浦路', '-2500,-2700 -300,-2500 1400,-2200 3500,-2500 6300,-2900 8700,-2600'),
  road('street', '海棠路', '3250,2200 3180,950 3300,-1150 3450,-4500'),
  road('street', '灯塔路', '12900,1650 13700,2250 14600,2400 15300,2000'),
  road('street', '帆影路', '14100,3050 14250,2300 14300,1350'),
  road(
    'main',
    '望潮大道',
    '-250,7600 120,4300 160,1750 40,700 0,0 -60,-800 -300,-2500 -350,-5200 -200,-8000 -300,-11800',
  ),
  road('main', '松陵大道', '140,3000 -2300,4600 -4500,6600 -6400,8300 -9000,9300 -14000,14500'),
  road('main', '东屿大道', '150,2550 2400,2350 5200,2700 8100,2500 10500,2050 12800,1650'),
  road('main', '栖云路', '-310,-3300 -1800,-3550 -3250,-3200'),
  road('main', '澄溪大道', '-6600,1150 -9500,1600 -13000,2700 -16500,2500 -30000,5000'),
  loop('fast', '环城路', [750, 300], 6900, 4700),
  road('fast', '沿海高速', '8200,40000 7600,14000 8600,5600 8900,1900 8700,-2600 7600,-8600 8600,-40000'),
]

/** The words on the map, each with the lowest zoom that shows it. */
export const mapWords: {
  name: string
  at: Point
  kind: 'city' | 'district' | 'nature' | 'water' | 'spot'
  from: number
}[] = [
  { name: 'Quenlo市', at: [0, 700], kind: 'city', from: 7 },
  { name: '鹭洲区', at: [-700, -1800], kind: 'district', from: 11 },
  { name: '松陵区', at: [-5400, 7900], kind: 'district', from: 11 },
  { name: '栖云区', at: [-6900, -2600], kind: 'district', from: 11 },
  { name: '东屿区', at: [14200, 2700], kind: 'district', from: 11 },
  { name: '云浦县', at: [-200, -11300], kind: 'district', from: 11 },
  { name: '澄溪市', at: [-14700, 3000], kind: 'district', from: 11 },
  { name: '栖云山', at: [-5350, -4450], kind: 'nature', from: 12 },
  { name: '北山', at: [-8000, 11500], kind: 'nature', from: 12 },
  { name: '澄湖', at: [3650, 3150], kind: 'water', from: 13 },
  { name: '鸢江', at: [5750, -400], kind: 'water', from: 12 },
  { name: '鸢江', at: [-2500, 130], kind: 'water', from: 13 },
  { name: '鸢江', at: [-9400, 3480], kind: 'water', from: 12 },
  { name: '望潮公园', at: [900, -430], kind: 'nature', from: 14 },
  { name: '白鹭洲公园', at: [-2150, 500], kind: 'nature', from: 14 },
  { name: '澄湖公园', at: [3650, 3850], kind: 'nature', from: 14 },
  { name: '江口公园', at: [6900, 800], kind: 'nature', from: 14 },
  { name: '钟楼公园', at: [-1300, 2900], kind: 'nature', from: 14 },
  { name: '南浦公园', at: [1750, -2900], kind: 'nature', from: 14 },
  { name: '鹭洲体育中心', at: [2080, -1340], kind: 'spot', from: 15 },
  { name: '澜东大学', at: [-2860, 2960], kind: 'spot', from: 14 },
  { name: '望潮桥', at: [0, 0], kind: 'spot', from: 15 },
  { name: '白鹭桥', at: [-3490, 690], kind: 'spot', from: 15 },
  { name: '文津桥', at: [1540, 870], kind: 'spot', from: 15 },
  { name: '海棠桥', at: [3190, 950], kind: 'spot', from: 15 },
]

/** The middle of each district. */
export const districtCentres: Record<string, Point> = {
  鹭洲区: [600, 0],
  松陵区: [-3600, 6200],
  栖云区: [-6600, -3300],
  东屿区: [13000, 2000],
  云浦县: [-200, -10500],
  澄溪市: [-14000, 2800],
}
