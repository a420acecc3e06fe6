import { openLazyOverlay } from '@/platform/dialogs'

/** Shows pictures over the whole screen, to swipe and to zoom. */
export const previewPictures = (pictures: string[], at = 0) =>
  openLazyOverlay<void>(() => import('./PictureViewer.vue'), { pictures, at })

/** Shows the picture of a QR code as scanners need it: dark on white, with a margin. */
export const previewCode = (picture: string) =>
  openLazyOverlay<void>(() => import('./PictureViewer.vue'), { pictures: [picture], at: 0, isCode: true })

/** Plays a video over the whole screen. */
export const playVideo = (address: string) => openLazyOverlay<void>(() => import('./VideoViewer.vue'), { address })
