import { oss } from '@/core/images'

/** Of those that have no picture of their own. */
const DEFAULT = '/static/organization/organization.png'
export const pictureOf = (has: string, shown: string, width: number, height: number) =>
  has ? oss(shown, width, height, 2) : DEFAULT
