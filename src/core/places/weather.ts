export interface Weather {
  /** Temperature in degrees Celsius. */
  weather: number | string
  /** The weather in words: "晴", "小雨", … */
  temp: string
  /** Quality of the air. */
  quality?: string
}

const PICTURES: Record<string, string> = {
  晴: 'sunny',
  阴: 'shadow',
  多云: 'cloudy',
  小雨: 'lightRain',
  中雨: 'moderateRain',
}
/**
 * Returns the picture for a weather text. A text without a picture of its own gets heavy rain if it mentions rain, snow
 * or hail, and clouds otherwise.
 */
const pictureOf = (temp: string) => PICTURES[temp] ?? (/[雨雪雹]/.test(temp) ? 'heavyRain' : 'cloudy')
export const weatherPicture = (temp: string) => `/static/sport/weather/${pictureOf(temp)}.png`
