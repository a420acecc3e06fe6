export interface Weather {
  /** In degrees Celsius. */
  weather: number | string
  /** "晴", "小雨", … */
  temp: string
  /** Of the air. */
  quality?: string
}

const PICTURES: Record<string, string> = {
  晴: 'sunny',
  阴: 'shadow',
  多云: 'cloudy',
  小雨: 'lightRain',
  中雨: 'moderateRain',
}
export const weatherPicture = (temp: string) => `/static/sport/weather/${PICTURES[temp] ?? 'heavyRain'}.png`
