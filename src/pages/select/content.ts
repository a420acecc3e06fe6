export interface News {
  id: number
  title: string
  /** The date as text, ready to be shown. */
  updatetime: string
  cover_pathimage: string
}

export interface Video {
  id: number
  title: string
  cover_pathimage: string
  watch_number: number
}
