import { glyph } from '../icons'
import type { Picture } from '../svg'

/** A white weather icon, for the blue or dark heads of pages about running. */
const sky = (icon: string) => glyph(`${icon}-fill`, 'white', 22)

const sunny = sky('sun')
const cloudy = sky('cloud-sun')
const overcast = sky('cloud')
const rain = sky('cloud-rain')
const thunder = sky('cloud-lightning')
const snow = sky('cloud-snow')
const fog = sky('cloud-fog')
const dust = sky('wind')

/** Each icon with its codes of the national weather service, which the replies about the weather contain. */
const CODES: [Picture, ...codes: number[]][] = [
  [sunny, 0],
  [cloudy, 1],
  [overcast, 2],
  [rain, 3, 7, 8, 9, 10, 11, 12, 19, 21, 22, 23, 24, 25],
  [thunder, 4, 5],
  [snow, 6, 13, 14, 15, 16, 17, 26, 27, 28],
  [fog, 18, 53],
  [dust, 20, 29, 30, 31],
]

const byCode = (name: (code: number) => string) =>
  Object.fromEntries(CODES.flatMap(([picture, ...codes]) => codes.map(code => [name(code), picture])))

export const weather: Record<string, Picture> = {
  ...byCode(code => `/static/weatherIcon/W${code}.png`),
  '/static/sport/weather/sunny.png': sunny,
  '/static/sport/weather/cloudy.png': cloudy,
  '/static/sport/weather/shadow.png': overcast,
  '/static/sport/weather/lightRain.png': sky('drop-half'),
  '/static/sport/weather/moderateRain.png': rain,
  '/static/sport/weather/heavyRain.png': sky('umbrella'),
}
