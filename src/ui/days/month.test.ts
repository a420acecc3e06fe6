import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { timeToTimestamp } from '@/core/values/dates'
import { addMonths, weeksOf } from './month'
import MonthCalendar from './MonthCalendar.vue'

it.each([
  ['five weeks, of which the last one ends in the next month', '2022-05', 5, '2022-05-01', '2022-06-04'],
  ['six weeks if it begins late in a week', '2022-07', 6, '2022-06-26', '2022-08-06'],
  ['four weeks if it fills them exactly', '2026-02', 4, '2026-02-01', '2026-02-28'],
  ['five weeks, of which the last one ends in the next year', '2026-12', 5, '2026-11-29', '2027-01-02'],
])('shows a month as whole weeks: %s', (_, month, weeks, first, last) => {
  const days = weeksOf(month)
  expect([days.length, days[0][0].date, days.at(-1)!.at(-1)!.date]).toEqual([weeks, first, last])
  const own = days.flat().filter(({ isOutside }) => !isOutside)
  expect(own.every(({ date }) => date.startsWith(month))).toBe(true)
})

it('goes from December to January of the next year, and back', () => {
  expect([addMonths('2026-12', 1), addMonths('2027-01', -1)]).toEqual(['2027-01', '2026-12'])
})

it('still shows the month that the user has chosen when a new day begins', async () => {
  vi.useFakeTimers({ now: timeToTimestamp('2026-12-26 23:59:00') })
  const box = document.createElement('div')
  createApp(MonthCalendar, { marked: [] }).mount(box)
  box.querySelector<HTMLElement>('[aria-label=上个月]')!.click()
  await vi.advanceTimersByTimeAsync(70_000)
  expect(box.textContent).toContain('2026 年 11 月')
})
