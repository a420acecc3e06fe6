import { lay } from '@/platform/dialogs'

/** Shows pictures over the whole screen, to swipe and to zoom. */
export async function previewPictures(pictures: string[], at = 0) {
  const { default: PictureViewer } = await import('./PictureViewer.vue')
  await lay(PictureViewer, { pictures, at })
}

/** Plays a film over the whole screen. */
export async function playVideo(address: string) {
  const { default: VideoViewer } = await import('./VideoViewer.vue')
  await lay(VideoViewer, { address })
}
