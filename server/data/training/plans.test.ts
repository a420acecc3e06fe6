import { afterEach, expect, it, vi } from 'vitest'
import { sampleUsers } from '../people/people'
import { effortsOf } from './efforts'
import { choosePlans, completeAction, isActionDone, isDone, plansOf } from './plans'

afterEach(() => vi.useRealTimers())

it('adds each action of a plan to the history only once a day, and resets the plan every day', () => {
  vi.useFakeTimers()
  const { man } = sampleUsers
  choosePlans(man.id, [1])
  const [mine] = plansOf(man.id)
  const actions = mine!.plan.actions.map(({ id }) => id)
  const before = effortsOf(man.id).length
  for (const action of [...actions, actions[0]!]) completeAction(man.id, mine!.id, action)
  expect([isDone(mine!), effortsOf(man.id).length - before]).toEqual([true, actions.length])

  vi.advanceTimersByTime(86_400_000)
  expect(isActionDone(mine!, actions[0]!)).toBe(false)
  completeAction(man.id, mine!.id, actions[0]!)
  expect(isActionDone(mine!, actions[0]!)).toBe(true)
})

it('remembers today’s finished actions if the user drops a plan and chooses it again', () => {
  const { man } = sampleUsers
  choosePlans(man.id, [2])
  const { id, plan } = plansOf(man.id)[0]!
  completeAction(man.id, id, plan.actions[0]!.id)
  choosePlans(man.id, [])
  choosePlans(man.id, [3, 2])
  expect(plansOf(man.id).map(mine => isActionDone(mine, plan.actions[0]!.id))).toEqual([false, true])
})
