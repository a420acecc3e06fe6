/** What the servers keep of somebody from an event. */
export interface Photo {
  /** Within its album. */
  id: number | string
  photo_id: number | string
  host: string
  url: string
  ext: string
  createtime: string
  follow: number | string
  imgUrl: string
}

const PICTURES = ['jpeg', 'jpg', 'tiff', 'raw', 'bmp', 'gif', 'png']
const FILMS = ['avi', 'rmvb', 'rm', 'asf', 'divx', 'mpg', 'mpeg', 'mpe', 'wmv', 'mp4', 'mkv', 'vob']

/** Many cameras write extensions in capitals. */
export function kindOf(extension: string) {
  const known = extension.toLowerCase()
  return PICTURES.includes(known) ? 'picture' : FILMS.includes(known) ? 'film' : undefined
}
