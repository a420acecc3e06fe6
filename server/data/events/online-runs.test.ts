import { expect, it } from 'vitest'
import { people } from '../people/people'
import { entryOf, signUp } from './entries'
import { events } from './events'
import { addRun } from './online-runs'

const event = events.find(({ online }) => online?.isCumulative)!
const [group] = event.groups

let others = people.length
/**
 * Lets a new person run these distances, a kilometre in 100 seconds. Returns the time in units of 100 seconds, and
 * whether they have finished.
 */
function resultOf(ways: number[]) {
  const person = people[--others]!.id
  signUp(person, { event: event.id, group: group!.id, pack: group!.packs[0]?.id })
  const entry = entryOf(person, event.id)!
  ways.forEach((kilometres, began) =>
    addRun(entry, { began: began + 1, kilometres, seconds: kilometres * 100, steps: 0, track: [] }),
  )
  const { seconds, isFinished } = entry.result!
  return [seconds / 100, isFinished]
}

it.each<[string, number[], [number, boolean]]>([
  ['a runner who is a kilometre short has not finished', [20, 20, 8.94], [48.94, false]],
  ['a runner has finished even if the last run was measured slightly too short', [20, 20, 9.8], [49.8, true]],
  ['kilometres after the finish add nothing to the time of a runner', [20, 20, 14, 7], [50, true]],
])('adds up a runner’s runs in an online race: %s', (_, ways, expected) => {
  expect(resultOf(ways)).toEqual(expected)
})
