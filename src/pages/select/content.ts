export interface News {
  id: number
  title: string
  /** For people, as the server writes it. */
  updatetime: string
  cover_pathimage: string
}

export interface Video {
  id: number
  title: string
  cover_pathimage: string
  watch_number: number
}
