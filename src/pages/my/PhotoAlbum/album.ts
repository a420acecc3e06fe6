/** A photo or video of the user from an event. */
export interface Photo {
  /** Id of the photo in this album. */
  id: number | string
  photo_id: number | string
  host: string
  url: string
  ext: string
  createtime: string
  follow: number | string
  imgUrl: string
}

const PICTURE_EXTENSIONS = ['jpeg', 'jpg', 'tiff', 'raw', 'bmp', 'gif', 'png']
const VIDEO_EXTENSIONS = ['avi', 'rmvb', 'rm', 'asf', 'divx', 'mpg', 'mpeg', 'mpe', 'wmv', 'mp4', 'mkv', 'vob']

/** Returns whether a file is a picture or a video, by its extension. Many cameras write extensions in capitals. */
export function kindOf(extension: string) {
  const known = extension.toLowerCase()
  return PICTURE_EXTENSIONS.includes(known) ? 'picture' : VIDEO_EXTENSIONS.includes(known) ? 'video' : undefined
}
