export interface News {
  id: number
  title: string
  /** Text to be shown as it is. */
  updatetime: string
  cover_pathimage: string
}

export interface Video {
  id: number
  title: string
  cover_pathimage: string
  watch_number: number
}
