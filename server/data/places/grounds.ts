import { parallelLine, distance, roads, districtCentres, type Point } from '../../map/ground'

/**
 * A kind of public place. There is one on each street or, if `every` is set, one for each `every` metres of a street.
 */
interface Kind {
  name: string
  /** Id from `venueCategories`. */
  category: number
  open: string
  /** The photo's name without its number. Each place adds a number from 1 to 9, so that photos vary. */
  photo: string
  sports?: string[]
  equipment?: string[]
  every?: number
}

const ALWAYS = '全天开放'
const EVENING = '08:00-21:00'

const kinds = [
  { name: '健身公园', category: 3, open: ALWAYS, photo: 'river-spring', equipment: ['健身路径', '饮水点', '夜灯'] },
  { name: '百姓健身房', category: 2, open: '06:30-22:00', photo: 'room-day-squat-man', sports: ['健身'] },
  { name: '文体中心', category: 1, open: EVENING, photo: 'court-day', sports: ['篮球', '乒乓球'] },
  { name: '游泳馆', category: 1, open: '07:00-21:00', photo: 'pool-day', sports: ['游泳'] },
  { name: '足球场', category: 4, open: ALWAYS, photo: 'pitch-day', sports: ['足球'] },
  { name: '羽毛球馆', category: 1, open: EVENING, photo: 'hall-day', sports: ['羽毛球'] },
  { name: '乒乓球室', category: 1, open: EVENING, photo: 'hall-spring', sports: ['乒乓球'] },
  { name: '网球场', category: 4, open: EVENING, photo: 'hall-dawn', sports: ['网球'] },
  { name: '排球场', category: 4, open: ALWAYS, photo: 'court-dusk', sports: ['排球'] },
  { name: '体彩网点', category: 4, open: '09:00-20:00', photo: 'road-day', every: 2400 },
  { name: '急救点', category: 4, open: ALWAYS, photo: 'road-spring', equipment: ['急救箱', '除颤仪'], every: 2200 },
  { name: '洗手间', category: 4, open: ALWAYS, photo: 'river-day', every: 600 },
  { name: '饮水点', category: 4, open: ALWAYS, photo: 'river-dawn', equipment: ['直饮水'], every: 900 },
] as const satisfies Kind[]

export type GroundKind = (typeof kinds)[number]['name']
/** A public place: a venue where nothing can be booked or bought. */
export type Ground = ReturnType<typeof ground>

const streets = roads
  .filter(({ kind }) => kind === 'street' || kind === 'main')
  .map(({ name, line }) => ({
    name,
    length: line.reduce((way, point, at) => way + (at ? distance(line[at - 1]!, point) : 0), 0),
    doors: parallelLine(line, () => 55),
  }))

const districtOf = (at: Point) =>
  Object.keys(districtCentres).reduce((nearest, name) =>
    distance(districtCentres[name]!, at) < distance(districtCentres[nearest]!, at) ? name : nearest,
  )

/** Ids of public places begin here. Venues that can be booked have lower ids. */
let lastId = 1000

function ground(kind: Kind & { name: GroundKind }, street: string, house: number, at: Point) {
  const { name, category, open, photo, sports = [], equipment = [], every } = kind
  const district = districtOf(at)
  return {
    id: ++lastId,
    kind: name,
    name: every ? `${street}${house}号${name}` : street + name,
    category,
    sports: [...sports],
    address: `${district}${street}${house}号`,
    district,
    at,
    phone: '',
    open,
    isFree: false,
    closed: [],
    courts: [],
    tickets: [],
    activities: [],
    equipment: [...equipment],
    doors: [],
    staff: [],
    visitors: { today: every ? 0 : 40 + ((lastId * 37) % 300), now: every ? 0 : (lastId * 7) % 30 },
    score: 4 + (lastId % 10) / 10,
    photo: `${photo}-${(lastId % 9) + 1}`,
  }
}

/** All public places, those nearest to the middle of the city first. */
export const grounds: Ground[] = kinds
  .flatMap((kind: Kind & { name: GroundKind }, index) =>
    streets.flatMap(({ name, length, doors }, street) => {
      const count = kind.every ? Math.floor(length / kind.every) : 1
      return Array.from({ length: count }, (_, number) => {
        const along = kind.every ? (number + 0.5) / count : ((index * 5 + street * 3) % 11) / 11 + 0.05
        const at = Math.floor(along * doors.length)
        return ground(kind, name, at * 2 + 1, doors[at]!)
      })
    }),
  )
  .sort((a, b) => distance(a.at, [0, 0]) - distance(b.at, [0, 0]))

export const groundsOf = (...wanted: GroundKind[]) => grounds.filter(({ kind }) => wanted.includes(kind))
