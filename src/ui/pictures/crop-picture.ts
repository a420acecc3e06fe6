import { layFetched } from '@/platform/dialogs'

/** Lets the user cut a picture to a proportion of its sides. Answers the path of what was cut; nothing when they leave. */
export const cropPicture = (path: string, ratio = 1) =>
  layFetched<string>(() => import('./PictureCropper.vue'), { path, ratio })
