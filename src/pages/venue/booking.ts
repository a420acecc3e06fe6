/** A sport of a venue that has fields to let. */
export interface FieldKind {
  id: number
  name: string
}

/** A day on which fields are let. */
export interface BallDay {
  date: string
  /** The date as the page shows it, and its weekday. */
  riqi: string
  weekdata: string
  /** JSON text of what the day's fields cost. */
  config: string
}

/** A chosen time and field, both counted from 0. Closed times count, too, so that hiding them changes no number. */
export interface GridPick {
  slot: number
  field: number
}

/** What a venue's page passes to the grid. A chosen day is named by its date, as its index changes at midnight. */
export interface GridOpening {
  id: string
  Ball: FieldKind
  week: number
  date: string
  /** What was chosen before, when somebody comes back to choose anew. */
  picks: GridPick[]
}
