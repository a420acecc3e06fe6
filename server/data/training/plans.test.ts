import { afterEach, expect, it, vi } from 'vitest'
import { sampleUsers } from '../people/people'
import { effortsOf } from './efforts'
import { choosePlans, doAction, isActionDone, isDone, plansOf } from './plans'

afterEach(() => vi.useRealTimers())

it('a plan is there to be done every day, and what was done of it is in the history, once', () => {
  vi.useFakeTimers()
  const { man } = sampleUsers
  choosePlans(man.id, [1])
  const [mine] = plansOf(man.id)
  const actions = mine!.plan.actions.map(({ id }) => id)
  const before = effortsOf(man.id).length
  for (const action of [...actions, actions[0]!]) doAction(man.id, mine!.id, action)
  expect([isDone(mine!), effortsOf(man.id).length - before]).toEqual([true, actions.length])

  vi.advanceTimersByTime(86_400_000)
  expect(isActionDone(mine!, actions[0]!)).toBe(false)
  doAction(man.id, mine!.id, actions[0]!)
  expect(isActionDone(mine!, actions[0]!)).toBe(true)
})

it('who gives a plan up and takes it up again has still done today what they had done', () => {
  const { man } = sampleUsers
  choosePlans(man.id, [2])
  const { id, plan } = plansOf(man.id)[0]!
  doAction(man.id, id, plan.actions[0]!.id)
  choosePlans(man.id, [])
  choosePlans(man.id, [3, 2])
  expect(plansOf(man.id).map(mine => isActionDone(mine, plan.actions[0]!.id))).toEqual([false, true])
})
