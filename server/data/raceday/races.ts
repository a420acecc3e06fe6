import { placeOf, roads, type Place, type Point } from '../../map/ground'
import { minutesAfter } from '../dates'
import { eventOf, stateOfEvent, type CityEvent } from '../events/events'

/** Somewhere that runners or staff go on a race day. */
export interface RacePlace {
  title: string
  at: Point
  /** What people need to know about the place, as HTML. */
  text: string
}

/** A landmark on the course. The app shows its weather, and speaks its words to runners who reach it. */
export interface CourseSpot {
  id: number
  title: string
  place: Place
  words: string
}

/** The course of an event, and the places that runners and staff need on its day. */
export interface Race {
  event: CityEvent
  /** From start to finish, a point every 30 m or so. */
  course: Place[]
  spots: CourseSpot[]
  places: Record<'kit' | 'rollCall' | 'bags' | 'finish' | 'helpers', RacePlace>
}

let lastSpot = 0

/** Makes a course from a part of a city road. `at` is a spot's index in the road's line; `turns` adds the way back. */
function courseAlong(
  road: string,
  spots: [title: string, at: number][],
  turns = false,
): Pick<Race, 'course' | 'spots'> {
  const line = roads.find(({ name }) => name === road)!.line.map(placeOf)
  const way = line.slice(spots[0]![1], spots.at(-1)![1] + 1)
  const passed = turns ? [...spots, spots[0]!] : spots
  return {
    course: turns ? [...way, ...way.slice(0, -1).reverse()] : way,
    spots: passed.map(([title, at], index) => ({
      id: ++lastSpot,
      title,
      place: line[at]!,
      words: !index
        ? '比赛开始，注意脚下，祝您跑得开心。'
        : index < passed.length - 1
          ? `您已到达${title}，继续加油。`
          : '恭喜您到达终点，别马上停下，慢慢走一走。',
    })),
  }
}

const places = (at: Point, name: string): Race['places'] => ({
  kit: {
    title: `${name} 领物处`,
    at,
    text: '<p>带上身份证或赛事通，按预约的时间来。</p><p>可以代领一人，需带对方证件。</p>',
  },
  rollCall: {
    title: `${name} 检录口`,
    at: [at[0] + 90, at[1] + 40],
    text: '<p>开赛前九十分钟开始检录，开赛前十分钟关闭。</p><p>号码布别在胸前，不要遮住芯片。</p>',
  },
  bags: {
    title: `${name} 存包区`,
    at: [at[0] - 120, at[1] + 30],
    text: '<p>贵重物品请不要寄存。</p><p>赛后两小时内取回，凭号码布或赛事通。</p>',
  },
  finish: {
    title: `${name} 完赛服务区`,
    at: [at[0] + 160, at[1] - 50],
    text: '<p>凭号码布领取完赛包：奖牌、毛巾和热姜茶。</p>',
  },
  helpers: {
    title: `${name} 志愿者之家`,
    at: [at[0] - 60, at[1] - 80],
    text: '<p>领取雨衣、胸牌和午餐券。</p><p>请提前半小时到岗。</p>',
  },
})

const south = courseAlong('鸢江南岸绿道', [
  ['白鹭桥', 100],
  ['望潮桥', 208],
  ['文津桥', 267],
  ['海棠桥', 324],
  ['江口公园', 421],
])

export const races: Race[] = [
  {
    event: eventOf(6),
    ...courseAlong(
      '鸢江北岸绿道',
      [
        ['西口码头', 0],
        ['白鹭桥', 104],
        ['望潮桥', 212],
        ['文津桥', 270],
        ['海棠桥', 324],
        ['江口公园', 457],
        ['入海口', 525],
      ],
      true,
    ),
    places: places([-30, 200], '望潮桥北'),
  },
  { event: eventOf(41), ...south, places: places([-3300, 380], '白鹭桥南') },
  { event: eventOf(42), ...south, places: places([-3300, 380], '白鹭桥南') },
  {
    event: eventOf(1),
    ...courseAlong(
      '鸢江南路',
      [
        ['望潮桥', 205],
        ['文津桥', 265],
        ['海棠桥', 324],
        ['江口公园', 457],
        ['入海口', 523],
      ],
      true,
    ),
    places: places([-30, -260], '望潮桥南'),
  },
]

export const raceOf = (event: CityEvent) => races.find(race => race.event === event)

const ROLL_CALL_MINUTES = 90

/** The stage of a race day. The roll call begins before the race does. */
export function stageOf(event: CityEvent): 'coming' | 'rollCall' | 'running' | 'over' {
  const state = stateOfEvent(event)
  return state === 'coming' && minutesAfter(event.start, -ROLL_CALL_MINUTES) <= new Date() ? 'rollCall' : state
}
