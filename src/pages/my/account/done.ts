import { lay } from '@/platform/dialogs'
import DoneView from './parts/DoneView.vue'

/** Shows for three seconds, or until it is tapped away, that something is settled. */
export const showDone = (picture: string, text: string) => lay(DoneView, { picture, text })
