import { twoDigits } from '@/ui/page/clock'
import type { RaceTime, Lift } from './race'

type Time = Partial<Record<'hour' | 'minute' | 'second', number | string | null>>

/** The race time now: as it was told, plus what has passed since. A part is written as it came until it has advanced. */
export function timeNow({ hour, minute, second, at }: RaceTime, now: number) {
  const seconds = Math.trunc(Number(second)) + Math.max(0, Math.floor((now - at) / 1000))
  const minutes = Math.trunc(Number(minute)) + Math.floor(seconds / 60)
  const hours = Math.trunc(Number(hour)) + Math.floor(minutes / 60)
  return {
    hour: minutes < 60 ? hour : twoDigits(hours),
    minute: seconds < 60 ? minute : twoDigits(minutes % 60),
    second: twoDigits(seconds % 60),
  }
}

/** Takes over a time from the servers. What it leaves out stays as it was, or leaves nobody knowing the time. */
export function readRaceTime(time: Time, now: number, before?: RaceTime): RaceTime | undefined {
  const given = Object.entries(time).filter(([, value]) => value != null && value !== '' && Number(value) >= 0)
  const { hour, minute, second }: Time = { ...(before && timeNow(before, now)), ...Object.fromEntries(given) }
  return hour == null || minute == null || second == null ? undefined : { hour, minute, second, at: now }
}

export const minutesOf = (heard: RaceTime, now: number) => {
  const { hour, minute, second } = timeNow(heard, now)
  return 60 * Number(hour) + Number(minute) + Number(second) / 60
}

/** The race time as it stood at an earlier moment. */
export function raceTimeAt(heard: RaceTime, at: number): RaceTime {
  if (at >= heard.at) return heard
  const seconds = Math.round(60 * minutesOf(heard, heard.at) - (heard.at - at) / 1000)
  return { hour: 0, minute: 0, second: Math.max(0, seconds), at }
}

/** Minutes a kilometre, with their hundredths written as seconds: 5.50 is 5'30''. Nobody is slower than 99. */
export function paceText(minutes: number, kilometres: number) {
  const pace = minutes / kilometres
  const [whole, part] = (pace > 99 ? '99.9' : pace.toFixed(2)).split('.')
  return `${whole}'${Math.round(Number(part) * 0.6)}''`
}

/** Kilocalories of somebody of 60 kg. */
export const energyOf = (kilometres: number) => Math.round(60 * kilometres * 1.036)

/** What heights above the start add to what was climbed before; two are too few to tell a hill from a sensor's trembling. */
export function addLift({ up, down }: Lift, heights: readonly number[]): Lift {
  if (heights.length < 3) return { up, down }
  const steps = heights.slice(1).map((height, at) => height - heights[at]! || 0)
  const sum = (all: number[]) => all.reduce((total, step) => total + Math.abs(step), 0)
  return { up: up + sum(steps.filter(step => step > 0)), down: down + sum(steps.filter(step => step < 0)) }
}
