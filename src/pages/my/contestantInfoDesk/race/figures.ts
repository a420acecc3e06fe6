import { twoDigits } from '@/ui/page/clock'
import type { RaceTime, ElevationChange } from './race'

type SentTime = Partial<Record<'hour' | 'minute' | 'second', number | string | null>>

/**
 * The race time now: as the servers sent it, plus the time since then. Hours or minutes that haven't changed are
 * returned exactly as the servers sent them.
 */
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

/**
 * Reads a race time from the servers. Missing hours, minutes or seconds continue from the former time. Returns
 * undefined if some are missing and there is no former time.
 */
export function readRaceTime(time: SentTime, now: number, before?: RaceTime): RaceTime | undefined {
  const given = Object.entries(time).filter(([, value]) => value != null && value !== '' && Number(value) >= 0)
  const { hour, minute, second }: SentTime = { ...(before && timeNow(before, now)), ...Object.fromEntries(given) }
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

/**
 * The pace as text, in minutes and seconds a kilometre: 5.50 minutes are 5'30''. Anything slower than 99 minutes is
 * shown as 99'5''.
 */
export function paceText(minutes: number, kilometres: number) {
  const pace = minutes / kilometres
  const [whole, part] = (pace > 99 ? '99.9' : pace.toFixed(2)).split('.')
  return `${whole}'${Math.round(Number(part) * 0.6)}''`
}

/** Kilocalories that a runner of 60 kg burns. */
export const energyOf = (kilometres: number) => Math.round(60 * kilometres * 1.036)

/**
 * Adds the ups and downs between measured heights to an earlier total. Fewer than three heights may only be sensor
 * noise, and are ignored.
 */
export function addElevationChange({ up, down }: ElevationChange, heights: readonly number[]): ElevationChange {
  if (heights.length < 3) return { up, down }
  const steps = heights.slice(1).map((height, at) => height - heights[at]! || 0)
  const sum = (all: number[]) => all.reduce((total, step) => total + Math.abs(step), 0)
  return { up: up + sum(steps.filter(step => step > 0)), down: down + sum(steps.filter(step => step < 0)) }
}
