import { lay } from '@/platform/dialogs'

export interface ShareParams {
  /** The web page that is shared. */
  href?: string
  /** Shown with the link. */
  imageUrl?: string
  summary?: string
  title?: string
}

/** Offers the ways to share a web page. The sheet stays open after a share. */
export async function shareH5(params: ShareParams) {
  const { default: ShareSheet } = await import('./ShareSheet.vue')
  await lay(ShareSheet, { params })
}
