import { addon } from './api/addon'
import { lookUp } from './look-up'
import { hasRealName } from './gate'
import { isRealName } from './real-name'

/**
 * Whether the user reaches what a race has for its runners. Some enter with a passport and can prove no name: whom the
 * servers know as a runner needs none. Where nobody can tell, the pages behind this say what they have.
 */
export async function mayRace() {
  if (isRealName()) return true
  const race = await lookUp(() => addon.matchInfo({ match_id: '' }))
  return race?.isRefused ? hasRealName() : true
}
