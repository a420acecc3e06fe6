import { lay } from '@/platform/dialogs'
import DoneView from './parts/DoneView.vue'

/** Shows a success message for three seconds, or until it is tapped. */
export const showDone = (picture: string, text: string) => lay(DoneView, { picture, text })
