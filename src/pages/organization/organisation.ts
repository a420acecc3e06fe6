import { oss } from '@/core/content/images'

const DEFAULT_PICTURE = '/static/organization/organization.png'
export const pictureOf = (has: string, shown: string, width: number, height: number) =>
  has ? oss(shown, width, height, 2) : DEFAULT_PICTURE
