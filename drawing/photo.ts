import { POSES, type PoseName } from './athlete'
import { avatar, duo, glyph, goods, INK, PAINTS, tile, type Paint } from './icons'
import { award, finisher, level } from './honours'
import { coin } from './marks'
import { PEOPLE, personBy, type PersonName } from './people'
import { PLACES, TONES, type PlaceName, type ToneName } from './places'
import { scene, type Scene } from './scene'
import type { Picture } from './svg'
import { bareWare, isWare, ware } from './wares'

/** The colour behind the text of a poster, by time of day. */
const POSTER_GROUND: Record<ToneName, string> = {
  day: '#0b49d8',
  dawn: '#7a2f7d',
  dusk: '#3b2aa0',
  night: '#071a4d',
  spring: '#0a6b56',
}

const SHAPES = { square: [480, 480], wide: [640, 360], tall: [480, 640], head: [640, 384] } as const
type Shape = keyof typeof SHAPES

const SPORTS: Record<string, string> = {
  run: 'person-simple-run',
  walk: 'person-simple-hike',
  ride: 'person-simple-bike',
  basketball: 'basketball',
  swim: 'person-simple-swim',
  badminton: 'racquet',
  gym: 'barbell',
  rope: 'lasso',
  taichi: 'person-simple-tai-chi',
  football: 'soccer-ball',
  'table-tennis': 'ping-pong',
  yoga: 'flower-lotus',
}

const isKey = <Table extends object>(table: Table, name: string): name is Extract<keyof Table, string> =>
  Object.hasOwn(table, name)

/**
 * A photograph, described by words in any order: place, time of day, pose, people, shape, and a number as the seed for
 * details.
 */
function photograph(words: string[], isPoster: boolean): Picture {
  let place: PlaceName = 'track'
  let tone: ToneName = 'day'
  let pose: PoseName | undefined
  let shape: Shape = isPoster ? 'wide' : 'square'
  let seed = 7
  const who: PersonName[] = []

  for (const word of words) {
    if (isKey(PLACES, word)) place = word
    else if (isKey(TONES, word)) tone = word
    else if (isKey(POSES, word)) pose = word
    else if (isKey(SHAPES, word)) shape = word
    else if (isKey(PEOPLE, word)) who.push(word)
    else if (/^\d+$/.test(word)) seed = Number(word)
    else throw new Error(`Nothing in a photograph is called ${word}`)
  }

  const everybody = Object.keys(PEOPLE) as PersonName[]
  if (pose && !who.length) who.push(everybody[seed % everybody.length]!)
  const [width, height] = SHAPES[shape]
  const [from, to] = isPoster ? [0.74, 0.9] : [0.44, 0.7]
  const people: Scene['people'] = who.map((name, index) => ({
    ...PEOPLE[name],
    pose: pose ?? 'walk',
    x: who.length > 1 ? from + ((to - from) * index) / (who.length - 1) : from,
    size: (width > height ? 0.72 : shape === 'tall' ? 0.42 : 0.56) - index * 0.04,
    // At the head of a page, the page's content covers the lower edge of the picture. So the people stand higher there.
    ground: (shape === 'head' ? 0.84 : 0.93) - index * 0.02,
  }))
  return scene({ width, height, place, tone, seed, people, calm: isPoster ? POSTER_GROUND[tone] : undefined })
}

/** The icon of a sport, and how it looks when the user has chosen it. */
function sport(name: string, isChosen: boolean) {
  const icon = SPORTS[name]
  if (!icon) throw new Error(`No sport is called ${name}`)
  const mark = isChosen ? glyph(`${icon}-bold`, 'white', 36) : duo(icon, 'blue', 36)
  return coin(mark, isChosen ? INK.blue : '#e9f2ff', 64)
}

/** Splits words into the name of an icon and, if the last one is a paint, that paint. */
function iconAndPaint(words: string[]): [icon: string, paint?: Paint] {
  const paint = PAINTS.find(paint => paint === words.at(-1))
  return [words.slice(0, paint ? -1 : undefined).join('-'), paint]
}

/** Goods of the shop. "wide" fits the cards of a grid, "bare" leaves the background out. */
function wareOf(name = '', ...words: string[]) {
  if (!isWare(name)) throw new Error(`No ware is called ${name}`)
  const paint = PAINTS.find(paint => words.includes(paint))
  return words.includes('bare') ? bareWare(name, paint) : ware(name, paint, words.includes('wide') ? 'wide' : 'square')
}

const KINDS: Record<string, (...words: string[]) => Picture> = {
  avatar: (name = '') => avatar(personBy(name), 160),
  goods: (...words) => goods(...iconAndPaint(words), 480),
  tile: (...words) => tile(...iconAndPaint(words)),
  duo: (...words) => duo(...iconAndPaint(words)),
  medal: (...words) => award(...iconAndPaint(words)),
  finisher: (kilometres = '') => finisher(kilometres),
  sport: (...words) => sport(words.filter(word => word !== 'on').join('-'), words.at(-1) === 'on'),
  level: (number = '1', state) => level(number, state !== 'off'),
  poster: (...words) => photograph(words, true),
  ware: wareOf,
}

/**
 * The pictures of the sample data, by name:
 *
 *     avatar-zhe                    one of PEOPLE; avatar-guest for users without a picture, avatar-17 made up
 *     goods-sneaker-coral           a large icon on a pale ground, in one of PAINTS
 *     ware-shoe-coral[-wide|-bare]  goods of the shop, drawn by wares.ts
 *     tile-medal-sun                the icon for a service of the app
 *     duo-ticket-sun                the icon for an entry of a grid or a row
 *     medal-mountains-mint          a medal; without a paint it is drawn as not won yet
 *     finisher-21.1                 the medal for finishing a race of so many kilometres
 *     sport-basketball[-on]         one of SPORTS; "-on" if the user has chosen it
 *     level-6[-off]                 the label of a user's level; "-off" if it isn't reached yet
 *     river-dawn-jog-zhe-3          a photograph; "wide", "tall" and "head" change its shape
 *     poster-river-dusk-run-man-gu  a photograph with one side in a single colour, for text
 */
export function drawPhoto(name: string): string {
  const [kind = '', ...words] = name.split('-')
  const draw = isKey(KINDS, kind) ? KINDS[kind] : undefined
  return (draw?.(...words) ?? photograph([kind, ...words], false)).svg
}
