import { refuse } from '../../refusal'
import { inDays } from '../dates'
import { recordsOfPeople } from '../records'
import { effortsOf, sumOf } from '../training/efforts'
import { eventOf, type CityEvent } from './events'
import { sampleUsers } from '../people/people'

/** A person's step from one point of an event's map to the next. */
interface Step {
  person: number
  event: CityEvent
  time: Date
}

const steps = recordsOfPeople<Step>()

/** A person's steps on a map, one for each point that they have reached. */
export const stepsOf = (person: number, event: CityEvent) =>
  steps.filter(step => step.person === person && step.event === event)

/**
 * How many moves on the map a person has left and has made today. `towards`: kilocalories burnt for the next move or,
 * once all moves of the day are earned, the full price of a move.
 */
export function moveCountsOf(person: number, event: CityEvent) {
  const { kcal, daily } = event.steps ?? refuse('活动不存在')
  const burnt = sumOf(effortsOf(person, inDays(0).getTime())).kcal
  const earned = Math.min(Math.floor(burnt / kcal), daily)
  const used = stepsOf(person, event).filter(({ time }) => time >= inDays(0)).length
  return { left: Math.max(earned - used, 0), used, towards: earned < daily ? burnt % kcal : kcal }
}

export function stepOn(person: number, id: number) {
  const event = eventOf(id)
  if (!moveCountsOf(person, event).left) refuse('您暂时没有移动次数')
  if (hasArrived(person, event)) refuse('您已完成当前挑战!')
  steps.push({ person, event, time: new Date() })
}

const hasArrived = (person: number, event: CityEvent) => stepsOf(person, event).length >= event.steps!.points.length

/** Who has reached the last point of the map, and when. The earliest comes first. */
export const arrivedOn = (event: CityEvent) =>
  [...new Set(steps.filter(step => step.event === event).map(({ person }) => person))]
    .filter(person => hasArrived(person, event))
    .map(person => ({ person, time: stepsOf(person, event).at(-1)!.time }))
    .sort((a, b) => a.time.getTime() - b.time.getTime())

const { qing, zhe, man, zhou } = sampleUsers

/** Adds `count` sample moves from point to point of a map, with `every` days between them. */
function addSampleSteps({ id: person }: { id: number }, event: CityEvent, count: number, every: number) {
  for (let step = 0; step < count; step++) steps.push({ person, event, time: inDays((step - count) * every, '20:00') })
}

addSampleSteps(qing, eventOf(15), 4, 3)
addSampleSteps(zhe, eventOf(15), 8, 2)
addSampleSteps(man, eventOf(15), 6, 3)
addSampleSteps(zhou, eventOf(15), 8, 3)
addSampleSteps(zhe, eventOf(16), 5, 4)
addSampleSteps(qing, eventOf(16), 2, 5)
