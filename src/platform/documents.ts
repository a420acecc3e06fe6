import { saveToAlbum } from './pick'

/** Shows a kept file outside the app. A browser saves it, and the phone opens it with what it has for its kind. */
export const openDocument = saveToAlbum
