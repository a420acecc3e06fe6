import { openLazyOverlay } from '@/platform/dialogs'

/**
 * Lets the user crop a picture to a ratio of width to height. Returns the path of the result, or undefined if they
 * cancel.
 */
export const cropPicture = (path: string, ratio = 1) =>
  openLazyOverlay<string>(() => import('./PictureCropper.vue'), { path, ratio })
