import { refuse } from '../../refusal'
import { dayOf, minutesAfter, momentOf } from '../dates'
import type { CityEvent } from '../events/events'
import { isDone, type Runner } from './runners'

/** When kits are handed out: mostly on the day before the race (-1), but also early on the race day (0). */
const KIT_SLOTS = [
  [-1, '10:00-12:00'],
  [-1, '14:00-16:00'],
  [-1, '16:00-18:00'],
  [-1, '18:00-21:00'],
  [0, '06:00-06:30'],
  [0, '06:30-07:00'],
] as const
const RUNNERS_PER_SLOT = 60

interface KitTime {
  date: string
  time: string
}
const bookedTimes = new Map<Runner, KitTime>()
const isSame = (a: KitTime | undefined, b: KitTime) => a?.date === b.date && a.time === b.time

export const kitTimeOf = (runner: Runner) => bookedTimes.get(runner)

/** The times for fetching a kit, and how many runners can still book each. */
export const kitTimes = (event: CityEvent) =>
  KIT_SLOTS.map(([days, time], at) => {
    const date = dayOf(minutesAfter(event.start, days * 24 * 60))
    const others = [...bookedTimes].filter(
      ([{ entry }, kept]) => entry.event === event && isSame(kept, { date, time }),
    ).length
    const isOver = momentOf(`${date} ${time.slice(6)}`) < new Date()
    return { date, time, left: isOver ? 0 : RUNNERS_PER_SLOT - others - ((at * 17) % 40) }
  })

export const canBookKit = (runner: Runner) =>
  !isDone(runner, 'kit') && !runner.hasQuit && kitTimes(runner.entry.event).some(({ left }) => left > 0)

export function bookKit(runner: Runner, chosen: KitTime) {
  if (isSame(bookedTimes.get(runner), chosen)) return
  if (bookedTimes.has(runner)) refuse('您已预约过领物时间')
  if (!canBookKit(runner)) refuse('领物预约已结束')
  if (!kitTimes(runner.entry.event).some(time => isSame(time, chosen) && time.left > 0))
    refuse('这个时间已约满，请换一个')
  bookedTimes.set(runner, chosen)
}
