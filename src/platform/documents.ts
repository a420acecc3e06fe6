import { saveToAlbum } from './pick'

/** Opens a stored file outside of the app. A browser downloads it, and the phone then opens it with a suitable app. */
export const openDocument = saveToAlbum
