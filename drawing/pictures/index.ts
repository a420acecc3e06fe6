import type { Picture } from '../svg'
import { fields } from './fields'

/** How each picture that a page names by its path is drawn. A real file in public/ at the same path wins. */
export const PICTURES: Record<string, Picture> = { ...fields }
