import { addressedPage } from '@/platform/pages'
import { formatDate } from './dates'

/** Seconds since 1970 as "2025-03-09 08:05:00" on this phone's clock. */
export const getFormatTime = (seconds: number | string) => formatDate(Number(seconds) * 1000, 'yyyy-MM-dd hh:mm:ss')

/** What is left until the target, both in ms. Once it has passed, `minutes` is negative. */
export function timeComparison(now: number, target: number) {
  const left = Math.floor((target - now) / 1000)
  if (left < 0) return { days: 0, hours: 0, minutes: -1, seconds: 0 }
  return {
    days: Math.floor(left / 86400),
    hours: Math.floor(left / 3600) % 24,
    minutes: Math.floor(left / 60) % 60,
    seconds: left % 60,
  }
}

/** A value from the app's own address: another service may have put it before the page's part. */
export const getQueryString = (name: string) =>
  new URLSearchParams(location.search).get(name) ?? addressedPage()?.query[name]

/** 12860 as "12,860". */
export const toThousands = (value: number | string) => Number(value).toLocaleString('en')
