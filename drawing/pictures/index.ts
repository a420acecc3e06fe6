import type { Picture } from '../svg'
import { exercises } from './exercises'
import { fields } from './fields'
import { home } from './home'
import { sharing } from './sharing'
import { social } from './social'

/** How each picture that a page names by its path is drawn. A real file in public/ at the same path wins. */
export const PICTURES: Record<string, Picture> = { ...fields, ...home, ...social, ...sharing, ...exercises }
