import { refuse } from '../../refusal'
import { minutesAfter } from '../dates'
import { entriesOf, type Entry } from './entries'
import { stateOf } from '../shop/orders'

/** When the marathon starts for somebody: a minute after they have checked in, so that it can be run at any time. */
const startTimes = new Map<Entry, Date>()
const quitters = new Set<Entry>()

export type Stage = 'announced' | 'check-in' | 'waiting' | 'running' | 'over'

export function stageOf(entry: Entry): Stage {
  if (quitters.has(entry)) return 'over'
  if (entry.event.kind !== 'marathon') return 'announced'
  if (!entry.hasCheckedIn) return 'check-in'
  return startOf(entry) > new Date() ? 'waiting' : 'running'
}

export function startOf(entry: Entry) {
  if (quitters.has(entry)) refuse('您已退出这场比赛')
  if (!entry.hasCheckedIn) refuse('请先检录')
  const start = startTimes.get(entry) ?? minutesAfter(new Date(), 1)
  startTimes.set(entry, start)
  return start
}

/** The marathon that somebody runs next. */
export function nextMarathon(person: number) {
  const entered = entriesOf(person).filter(({ event, order }) => event.category === 1 && stateOf(order) === 'paid')
  return (
    entered.find(({ event }) => event.kind === 'marathon') ??
    entered.find(({ event }) => event.kind === 'match' && event.start > new Date())
  )
}

export const marathonEntryOf = (person: number, id: number) =>
  entriesOf(person).find(entry => entry.id === id && entry.event.kind === 'marathon') ?? refuse('您没有报名这场比赛')

export const quit = (entry: Entry) => quitters.add(entry)
