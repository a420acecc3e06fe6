import { randomUUID } from 'node:crypto'
import type { CityEvent } from '../events/events'

/** Who looks at a web page about a race. */
export interface WebVisit {
  person: number
  event: CityEvent
  as: 'staff' | 'volunteer'
}

/** Such a page knows them by a key in its address: that may be seen by others, a session may not. */
const visits = new Map<string, WebVisit>()

export function keyFor(visit: WebVisit) {
  const key = randomUUID()
  visits.set(key, visit)
  return key
}
export const visitBy = (key: string) => visits.get(key)
