import { randomUUID } from 'node:crypto'
import type { CityEvent } from '../events/events'

/** Who has opened a web page about a race. */
export interface WebVisit {
  person: number
  event: CityEvent
  as: 'staff' | 'volunteer'
}

/**
 * By the key in a web page's address: who has opened the page. Others may see the key, so it isn't the session token.
 */
const visitsByKey = new Map<string, WebVisit>()

export function createVisitKey(visit: WebVisit) {
  const key = randomUUID()
  visitsByKey.set(key, visit)
  return key
}
export const visitBy = (key: string) => visitsByKey.get(key)
