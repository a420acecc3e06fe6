import type { Picture } from '../svg'
import { duty } from './duty'
import { emoji } from './emoji'
import { exercises } from './exercises'
import { fields } from './fields'
import { home } from './home'
import { identity } from './identity'
import { meetings } from './meetings'
import { my } from './my'
import { places } from './places'
import { races } from './races'
import { sharing } from './sharing'
import { shop } from './shop'
import { social } from './social'
import { sport } from './sport'
import { weather } from './weather'

/** Every picture that a page names by its path. A real file at the same path in public/ replaces it. */
export const PICTURES: Record<string, Picture> = {
  ...fields,
  ...home,
  ...social,
  ...emoji,
  ...sharing,
  ...sport,
  ...weather,
  ...exercises,
  ...meetings,
  ...races,
  ...places,
  ...identity,
  ...my,
  ...duty,
  ...shop,
}
