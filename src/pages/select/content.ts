export interface News {
  id: number
  title: string
  /** The article's date, as text that is ready to be shown. */
  updatetime: string
  cover_pathimage: string
}

export interface Video {
  id: number
  title: string
  cover_pathimage: string
  watch_number: number
}
