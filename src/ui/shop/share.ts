import { common } from '@/core/shop/common'
import { shareH5, type ShareParams } from '@/ui/sharing/share-sheet'

/** Offers ways to share a link to a page of the shop. */
export const sharePage = ({ path, ...params }: Omit<ShareParams, 'href'> & { path: string }) =>
  shareH5({ ...params, href: new URL((common.state.appConfig.domain ?? '/#') + path, location.href).href })
