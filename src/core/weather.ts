export interface Weather {
  /** In degrees Celsius. */
  weather: number | string
  /** "晴", "小雨", … */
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
/** There are fewer pictures than words from the servers. "晴间多云" and "雾" get the clouds, not the rain. */
const pictureOf = (temp: string) => PICTURES[temp] ?? (/[雨雪雹]/.test(temp) ? 'heavyRain' : 'cloudy')
export const weatherPicture = (temp: string) => `/static/sport/weather/${pictureOf(temp)}.png`
