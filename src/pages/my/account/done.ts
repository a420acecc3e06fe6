import { openOverlay } from '@/platform/dialogs'
import DoneView from './parts/DoneView.vue'

/** Shows a success message for three seconds, or until it is tapped. */
export const showDone = (picture: string, text: string) => openOverlay(DoneView, { picture, text })
